import { SensorModeConst } from '../../../commands/SensorModeConst';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import type { SensorTarget } from '../../../core/types/vendor';
import { MeshUtil } from '../../../home/MeshUtil';
import { isScene } from '../../../home/sensors/formerTargets';
import { noLimit } from '../../../home/sensors/loadSensorSettings';
import type { SensorSettings } from '../../../home/sensors/sensorSettings';
import { senderAddress } from '../../../mesh/control/sender';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { keyOf } from '../../choice/targets';
import { SensorTime } from '../pages';
import { PresenceMode } from '../PresenceMode';

const FULL = 100;

/** For targets that were set with older firmware, a sensor reports at most the light. The lamp goes on all the same. */
function lit(target: SensorTarget, isLevel = false): SensorTarget {
  const { level = FULL, hue = -1, temperature = -1 } = target;
  const isHsl = hue !== -1;
  const isCtl = isHsl || temperature !== -1;
  return { ...target, onOff: true, level, hue, temperature, isHsl, isCtl, isLevel: isCtl || isLevel };
}

/** When someone comes, lamps go on, each with its own light, or a scene starts. They go off when nobody is left. */
export class EditSensorExist extends PresenceMode {
  readonly mode = SensorModeConst.SENSOR_MODE_EXIT;
  readonly targetTexts = { name: 'edit_sensor_new_tips13', note: 'edit_sensor_new_tips12' } as const;

  override get targets(): readonly SensorTarget[] {
    const home = this.home.get();
    return super.targets.map(target => (isScene(target) || target.onOff !== undefined ? target : lit(target, home?.get(keyOf(target))?.isLevel)));
  }

  private isSomebodyThere = false;

  protected override mounted(): void {
    super.mounted();
    this.addCleanup(QxBleApi.on('onSensorDataReceived', reply => {
      if (reply.sensorProperty !== AppGlobals.SENSOR_PROPERTY_MOTION || senderAddress(reply) !== this.btAddr) return;
      const isThere = reply.data[0] === 1;
      if (isThere && !this.isSomebodyThere) toastShort(MessageCatalog.t('human_movement_detected'));
      this.isSomebodyThere = isThere;
    }));
  }

  openTargets(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const { targets, takeTargets: callback, params: { btAddr, roomId } } = this;
    if (targets.length && !targets.some(isScene)) this.navigation.navigate('SensorDetails', { btAddr, devices: targets, roomId, tag: 'EditSensorExist', callback });
    else this.navigation.navigate('SensorChangeDevice', { btAddr, chooseData: targets, mode: this.mode, isNew: true, roomId, callback });
  }

  chooseInterval(): void {
    this.chooseTime(SensorTime.DURATION, this.state.value?.interval, interval => this.change({ interval }));
  }

  chooseLuxLimit(): void {
    const limit = () => this.state.value?.limit ?? noLimit;
    this.chooseTime(SensorTime.LUX_LIMIT, limit().luxLimit, luxLimit => this.change({ limit: { ...limit(), luxLimit } }));
  }

  protected override fault(work: Partial<SensorSettings>): MessageKey | undefined {
    const isDark = !isDemo() && this.targets.some(target => !isScene(target) && !target.onOff);
    return super.fault(work) ?? (isDark ? 'edit_sensor_new_tips16' : undefined);
  }
}
