import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { Navigator } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import type { Wire } from '../wiring';
import type { LampSettings } from './LampSettings';
import type { Subject } from './Subject';

/** Opens the settings that have their own page. Most of these pages save the choice and hand it back. */
export class OwnPages {
  constructor(private readonly navigation: Navigator, private readonly subject: Subject, private readonly lamp: LampSettings, private readonly named: () => string) {}

  private get unit() {
    const { subject: { target: { controlId, index } }, lamp: { driver: { pid, cid } } } = this;
    return { controlId: String(controlId), index, pid, cid };
  }

  fade(): void {
    const { lamp, subject: { target } } = this;
    const { fade } = lamp.values.get();
    if (!fade || !MeshUtil.authorityAdminOrUser()) return;
    const title = MessageCatalog.t('switch_light_time');
    this.navigation.navigate('EditTime', { title, transitionTime: fade.ms, tag: 'DeviceSetting', ...target, callback: (ms: number) => lamp.received('fade', { ms }) });
  }

  model(): void {
    const { pid: model, ...unit } = this.unit;
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('ModelSelect', { tag: 'DeviceSetting', ...unit, model, callback: (pid: number) => this.lamp.runsAs(pid) });
  }

  wiring(wire: Wire): void {
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('PinSetting', { ...this.unit, wire });
  }

  /** The page also gets the lamp's range: the stored one, not the one that is being previewed. */
  current(): void {
    const { lamp } = this;
    const { range } = lamp.values.get();
    if (!range || !MeshUtil.authorityAdminOrUser()) return;
    const callback = (current: number) => lamp.received('current', { current });
    this.navigation.navigate('CurrentSelect', { ...this.unit, minBrightness: range.min, maxBrightness: range.max, callback });
  }

  powerOn(): void {
    const { lamp } = this;
    const { powerOn } = lamp.values.get();
    if (!powerOn || !MeshUtil.authorityAdminOrUser()) return;
    const callback = (chosen: { powerActionType: number; powerActionTypeTxt: string }) =>
      lamp.received('powerOn', { type: chosen.powerActionType, text: chosen.powerActionTypeTxt });
    this.navigation.navigate('PowerAction', { type: 'powerAction', ...this.unit, name: this.named(), powerActionType: powerOn.type, callback });
  }

  power(): void {
    const { lamp } = this;
    const { power } = lamp.values.get();
    if (!power || !MeshUtil.authorityAdminOrUser()) return;
    const callback = ({ powerTxt }: { powerTxt: string }) => lamp.received('power', { watts: Number(powerTxt) });
    this.navigation.navigate('PowerAction', { type: 'power', ...this.unit, index: this.subject.unit?.index ?? 0, name: this.named(), powerTxt: power.watts, callback });
  }

  rhythm(): void {
    const { isGroup, controlId, index: unitIndex } = this.subject.target;
    MeshUtil.syncTime();
    this.navigation.navigate('RhythmNew', { isGroup, controlId: String(controlId), unitIndex });
  }

  /** Opens the page of the device's keys, or of its loads. */
  part(route: 'SwitchButtonSetting' | 'LightLoadSetting'): void {
    const { appId, roomId = 0 } = this.subject;
    const { controlId: btAddr, pid, cid } = this.unit;
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate(route, { btAddr, buttonChoose: 1, name: this.named(), appId, pid, cid, roomId, tag: 'DeviceSetting' });
  }

  /** Groups contain only devices of one room. */
  group(roomName: string): void {
    const { target, roomId, kind: apperanceType } = this.subject;
    if (!roomId) return;
    const shared = { roomId, apperanceType, key: 'DeviceSetting', callback() {} };
    if (target.isGroup) this.navigation.navigate('EditGroup', { ...shared, tag: 'DeviceSetting', groupId: target.controlId, name: this.named() });
    else this.navigation.navigate('ChooseDevice', { ...shared, name: roomName, btAddr: target.controlId, unitIndex: target.index === AppGlobals.UNIT_MASK_ALL ? -1 : target.index });
  }

  timer(): void {
    const { controlId, index: unitIndex } = this.unit;
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('SocketTimer', { controlId, unitIndex });
  }

  links(): void {
    const { isGroup, controlId, index: unitIndex } = this.subject.target;
    this.navigation.navigate('DeviceConfigure', { isGroup, controlId, unitIndex });
  }

  more(version: string, isOta: boolean): void {
    const { appId, kind: apperanceType } = this.subject;
    const { controlId: btAddr, pid, cid } = this.unit;
    this.navigation.navigate('SwitchAndSensorMoreSetting', { btAddr, isLine: 1, pid, version, tag: 'DeviceSetting', isOta, cid, appId, name: this.named(), apperanceType });
  }
}
