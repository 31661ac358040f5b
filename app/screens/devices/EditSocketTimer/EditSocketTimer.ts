import type { MessageKey } from '../../../core/MessageCatalog';
import { askFreeSlot, confirmSlot, type DeviceTimer, MeshTimerUtil } from '../../../mesh/day/MeshTimerUtil';
import type { Days } from '../../timers/repeat';
import { TimerSetting } from '../../timers/TimerSetting';

interface SocketTime extends Pick<DeviceTimer, 'hour' | 'minute' | 'isOn'> {
  /** Undefined for a new timer until they are chosen. */
  days?: Days;
}

interface EditSocketTimerParams extends SocketTime {
  btAddr: string;
  unitIndex: number;
  /** Its slot. A new timer gets one that is still free when it is saved. */
  timerId: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditSocketTimer: EditSocketTimerParams;
  }
}

/** When a socket switches itself, and how. */
export class EditSocketTimer extends TimerSetting<SocketTime, EditSocketTimerParams> {
  readonly isNew = !this.params.days;
  /** Recognises a new timer that the socket has stored without answering, so that a retry doesn't add it twice. */
  private isSent?: (timer: DeviceTimer) => boolean;

  protected async read(): Promise<SocketTime> {
    const { days, hour, minute, isOn } = this.params;
    return { days, hour, minute, isOn };
  }

  protected override fault = ({ days }: SocketTime): MessageKey | undefined => (days ? undefined : 'repeat_toast');

  protected async write({ days = [], hour, minute, isOn }: SocketTime): Promise<boolean | undefined> {
    const { btAddr, unitIndex: unit } = this.params;
    const timerId = this.isNew ? await askFreeSlot(btAddr, unit, this.isSent) : this.params.timerId;
    if (timerId === undefined) return false;
    if (!this.isMounted) return undefined;
    const isSo = (now?: DeviceTimer) =>
      now?.id === timerId && now.isEnabled && now.isOn === isOn && now.hour === hour && now.minute === minute && String(now.days) === String(days);
    this.isSent = isSo;
    const add = () => MeshTimerUtil.addMeshTimer(timerId, true, { days, hour, minute }, { kind: 'self', btAddr, unit, isOn });
    return confirmSlot(btAddr, unit, timerId, add, isSo);
  }

  openDays(): void {
    const { days } = this.state.value!;
    this.navigation.navigate('TimerRepeat', { days, callback: chosen => this.change({ days: chosen }) });
  }

  protected forget(): Promise<boolean> {
    const { btAddr, unitIndex, timerId } = this.params;
    return confirmSlot(btAddr, unitIndex, timerId, () => MeshTimerUtil.removeDeviceTimer(btAddr, unitIndex, timerId), now => !now);
  }
}
