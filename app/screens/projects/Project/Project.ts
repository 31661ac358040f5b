import { DeviceButtonService } from '../../../cloud/services/DeviceButtonService';
import { DeviceUnitService } from '../../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MainTab } from '../../../core/mainFrame';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { readMembers } from '../../../home/members/homeMembers';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { files } from '../../../platform/files';
import { forgetOwnerCode, sendOwnerCode, type OwnerCodeState } from '../../homes/OwnerCode';
import { keyNameSheets } from './keyNames';
import { writeWorkbook } from './workbook';

interface ProjectParams {
  name: string;
  homeUid: string;
  /** "remote" offers to manage the project remotely. */
  type: string;
  /** The screen that has opened the list of projects. */
  tag: 'LoginNoHome' | 'AuxiliaryFunctions';
}

declare module '../../../core/routes' {
  interface RouteParams {
    Project: ProjectParams;
  }
}

interface State extends OwnerCodeState {
  /** The user is asked for the code that was sent to the project's owner. */
  isAsking: boolean;
}

const EXCEL = 'application/vnd.ms-excel';

/** A customer's home, as the service provider looks after it. */
export class Project extends Screen<State, ProjectParams> {
  state: State = { isAsking: false, ownerPhone: '' };
  private isExporting = false;

  open(route: 'HomeMeshs' | 'UserManagement'): void {
    const { homeUid, name } = this.params;
    this.navigation.navigate(route, { homeUid, name });
  }

  /** Needs a gateway in the home, and the permission of its owner. */
  async manageRemotely(): Promise<void> {
    const { homeUid } = this.params;
    const members = await withProgress(readMembers(homeUid));
    if (!members) return void refuse('check_net');
    if (!members.some(({ authority }) => authority === 'owner')) return void refuse('remote_toast1');
    const { error, homeGateways } = await withProgress(DeviceUtil.getHomeGatewayList(homeUid));
    if (error) toastShort(error);
    else if (!homeGateways?.length) refuse('no_homekit_tips');
    else if (this.isFocused) this.setState({ isAsking: true });
  }

  async sendCode(): Promise<void> {
    await sendOwnerCode(this, HomeApiV5Table.sendCaptchaToHomeOwner, this.params.homeUid);
  }

  hideQuestion(): void {
    this.setState({ isAsking: false });
  }

  dropQuestion(): void {
    this.hideQuestion();
    forgetOwnerCode(this);
  }

  async confirm(captcha: string): Promise<void> {
    const { homeUid } = this.params;
    this.hideQuestion();
    const { error } = await withProgress(HomeApiV5Table.verifyCaptchaToHomeOwner({ homeUid }, { captcha }));
    if (error) toastShort(error);
    else if (this.isMounted) this.enter();
  }

  /** The home tab takes over: it reads the home from the `ConfigStore`. */
  private enter(): void {
    const { homeUid, name, tag } = this.params;
    AppGlobals.USING_HOME_NAME = name;
    ConfigStore.putValue('homeUid', homeUid);
    // Closes the list of projects, this page, and what the user has opened from here while the code was checked.
    this.navigation.navigate(tag);
    this.navigation.navigate('Main', { tag: 'Project' });
    // Otherwise the home tab is only opened now, and needs no events.
    if (tag !== 'AuxiliaryFunctions') return;
    events.emit('tab', MainTab.HOME);
    events.emit('remote_management', 'Project');
  }

  /** Exports the names to engrave on the home's panels, as a workbook. */
  async exportKeyNames(): Promise<void> {
    if (this.isExporting) return;
    this.isExporting = true;
    const refusal = await withProgress(this.writeKeyNames()).catch((reason: unknown) => (reason instanceof Error ? reason.message : String(reason)));
    this.isExporting = false;
    toastShort(refusal ?? MessageCatalog.t('toast28'));
  }

  /** Resolves with the reason if there is no file. */
  private async writeKeyNames(): Promise<string | undefined> {
    const { homeUid } = this.params;
    // It may have been renamed since the list was read.
    const { error, name } = await HomeMeshService.getHome(homeUid);
    if (error) return error;
    const units = await DeviceUnitService.getDeviceUnitList({ homeUid });
    if (units.error) return units.error;
    if (!units.deviceUnits?.length) return MessageCatalog.t('no_panels_home_tips1');
    const buttons = await DeviceButtonService.getDeviceButtonList('', homeUid);
    if (buttons.error) return buttons.error;
    const content = writeWorkbook(keyNameSheets(units.deviceUnits, buttons.deviceButtons ?? []));
    await files.saveForUser({ title: name ?? this.params.name, extension: 'xls', type: EXCEL, content });
    return undefined;
  }
}
