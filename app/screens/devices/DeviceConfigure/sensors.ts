import { DeviceSensorService } from '../../../cloud/services/DeviceSensorService';
import type { MessageKey } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { readPlainScenes } from '../../../home/scenes/plainScenes';
import { sensorRoute } from '../../sensors/sensorRoute';
import { homeRecords, ReferenceList, ReferenceListView } from './ReferenceList';
import { reaches, sensorReferences, type Referred, type SensorReference } from './references';

declare module '../../../core/routes' {
  interface RouteParams {
    DeviceConfigureSensor: Referred;
  }
}

export class DeviceConfigureSensor extends ReferenceList<SensorReference> {
  override readonly title: MessageKey = 'association_sensor1';

  protected override async read() {
    const [scenes = [], home, { sensors, error }] = await Promise.all([readPlainScenes(), homeRecords(), DeviceSensorService.getSensorList()]);
    return error || !home || !sensors ? undefined : sensorReferences(sensors, reaches(this.params, scenes), home);
  }

  override nameOf({ roomName, name }: SensorReference): string {
    return `${roomName} -- ${name}`;
  }

  protected override open({ btAddr, unitIndex, name, roomId, version, pid = 0, cid = 0 }: SensorReference): void {
    const params = { btAddr, unitIndex, name, isLine: 1, roomId, version, tag: 'DeviceConfigureSensor' };
    this.navigation.navigate(sensorRoute({ controlId: btAddr, index: unitIndex, pid, cid }), params);
  }
}

export default screen(DeviceConfigureSensor, ReferenceListView);
