import { SensorModeConst } from '../../../commands/SensorModeConst';
import { screen } from '../../../core/Screen';
import type { SensorTarget } from '../../../core/types/vendor';
import { MeshUtil } from '../../../home/MeshUtil';
import { isScene } from '../../../home/sensors/formerTargets';
import type { SensorSettings } from '../../../home/sensors/sensorSettings';
import { PresenceMode } from '../PresenceMode';
import { PresenceModePage } from '../PresenceModePage';

/** Lamps go off once nobody is there any more, whoever has switched them on. */
export class EditSensorNone extends PresenceMode {
  readonly mode = SensorModeConst.SENSOR_MODE_NO_ONE;
  readonly targetTexts = { name: 'edit_sensor_new_tips8', note: 'edit_sensor_new_tips7' } as const;

  /** This mode can't switch off a scene. */
  override get targets(): readonly SensorTarget[] {
    return super.targets.filter(target => !isScene(target));
  }

  protected override async read(): Promise<Partial<SensorSettings>> {
    return { ...await super.read(), interval: 0 };
  }

  openTargets(): void {
    const { targets: chooseData, takeTargets: callback, params: { btAddr, roomId } } = this;
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('SensorChangeDevice', { btAddr, chooseData, mode: this.mode, isNew: true, roomId, callback });
  }
}

export default screen(EditSensorNone, ({ screen: page }) => <PresenceModePage page={page} />);
