import { DeviceButtonService } from '../../../cloud/services/DeviceButtonService';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { readPlainScenes } from '../../../home/scenes/plainScenes';
import { homeRecords, ReferenceList, ReferenceListView } from './ReferenceList';
import { buttonReferences, reaches, type ButtonReference, type Referred } from './references';

declare module '../../../core/routes' {
  interface RouteParams {
    DeviceConfigurePanel: Referred;
  }
}

export class DeviceConfigurePanel extends ReferenceList<ButtonReference> {
  override readonly title: MessageKey = 'association_panel1';

  protected override async read() {
    const [scenes = [], home, { deviceButtons, error }] = await Promise.all([readPlainScenes(), homeRecords(), DeviceButtonService.getDeviceButtonList('', AppGlobals.UUID)]);
    return error || !home || !deviceButtons ? undefined : buttonReferences(deviceButtons, reaches(this.params, scenes), home);
  }

  override nameOf({ roomName, name, buttonName }: ButtonReference): string {
    return `${roomName} -- ${name} -- ${buttonName}(${MessageCatalog.t('panel_switch')})`;
  }

  protected override open({ btAddr, button, name, appId, pid = 0, cid = 0, roomId }: ButtonReference): void {
    this.navigation.navigate('SwitchButtonSetting', { btAddr, buttonChoose: button, name, appId, pid, cid, roomId, tag: 'DeviceConfigurePanel' });
  }
}

export default screen(DeviceConfigurePanel, ReferenceListView);
