import { noteRoles } from '../../../cloud/HttpUtil/home';
import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider, isVisitor, isWithoutAccount } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import {
  createShareCode, leaveHome, moveOwnership, readMembers, readMemberships, roleOf, type HomeMember, type HomeRole,
} from '../../../home/members/homeMembers';
import { clearDeletedHome, forgetHomeOf } from '../../../home/members/lostHome';
import { MeshUtil } from '../../../home/MeshUtil';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { BleUtil } from '../../../mesh/BleUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { mayChangeHome } from '../../mayChangeHome';
import { handOver } from '../handOver';
import type { HomeListMesh } from '../homeList';
import { forgetOwnerCode, sendOwnerCode, type OwnerCodeState } from '../OwnerCode';
import { HomeSwitch } from '../switching/HomeSwitch';

interface Params {
  name: string;
  uuid: string;
  meshs?: HomeListMesh[];
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    HomeDetails: Params;
  }
}

type HomeQuestion = 'share' | 'leave' | 'receivers' | 'move' | 'handOver' | 'remove' | 'removeOwned';

interface State extends OwnerCodeState {
  /** The current text of the field. */
  name: string;
  /** Undefined until the server has answered; false if the members couldn't be read. */
  members?: readonly HomeMember[] | false;
  /** The user's role in this home. */
  authority?: HomeRole;
  homeUserUid?: string;
  question?: HomeQuestion;
  qrValue: string;
  /** The member who will own the home. */
  receiver?: HomeMember;
}

const OWNER_MISSING = 1;
const REMOVAL_MS = 30_000;

/** One home of the account: its name and its members, or for a service provider its owner. */
export class HomeDetails extends Screen<State, Params> {
  override state: State = { name: this.params.name, qrValue: '', ownerPhone: '' };
  readonly isProviderView = isProvider();
  readonly homeSwitch = new HomeSwitch(this, () => this.hasOwner === false && events.emit('home_manage_join', OWNER_MISSING));
  savedName = this.params.name;

  protected override mounted(): void {
    const { name } = this.params;
    this.savedName = name;
    this.setState({ name });
    QxBleApi.stopScanNet(1);
    this.homeSwitch.listen();
    this.on('update_member', () => void this.load());
    this.on('broker_back', () => this.state.members === false && void this.load());
    void this.load();
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  get isCurrent(): boolean {
    return this.params.uuid === AppGlobals.UUID;
  }

  get owner(): HomeMember | undefined {
    return (this.state.members || []).find(({ authority }) => authority === 'owner');
  }

  /** Undefined while nobody knows. */
  get hasOwner(): boolean | undefined {
    return this.state.members ? !!this.owner : undefined;
  }

  async load(): Promise<void> {
    // What can be done with a member depends on the user's own role.
    const [members] = await Promise.all([readMembers(this.params.uuid), this.isProviderView || this.loadRole()]);
    if (members || !this.state.members) this.setState({ members: members ?? false });
  }

  private async loadRole(): Promise<string | undefined> {
    const own = await readMemberships();
    if (own && !isProvider()) noteRoles(own);
    const shown = own?.find(({ homeUid }) => homeUid === this.params.uuid);
    if (shown) this.setState({ authority: roleOf(shown.authorities), homeUserUid: shown.homeUserUid });
    return shown?.homeUserUid;
  }

  ask(question?: HomeQuestion): void {
    this.setState({ question });
  }

  type(name: string): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState({ name });
  }

  async rename(): Promise<void> {
    const name = this.state.name.trim();
    if (name === this.savedName || !BleUtil.isName(name, AppGlobals.DEVICE_NAME_LENGTH)) return;
    if (!(await mayChangeHome()) || !this.isCurrent) return;
    const { error } = await withProgress(HomeMeshService.updateHome(this.params.uuid, { name }));
    if (error) return toastShort(error);
    this.savedName = name;
    if (this.isCurrent) {
      Object.assign(AppGlobals, { USING_NAME: name, USING_HOME_NAME: name });
      // Phones that look for networks nearby show this name.
      MeshUtil.updateMeshName(name);
    }
    events.emit('update_mesh_name', name);
    void HttpUtil.getHomeList();
    toastShort(MessageCatalog.t('toast13'));
  }

  openAreas(): void {
    if (isWithoutAccount() || isVisitor() || isDemo()) return;
    if (this.isCurrent) this.navigation.navigate('AreaManagement');
    else refuse('area_tips1');
  }

  openMember(member: HomeMember): void {
    this.navigation.navigate('HomeMember', { ...member, homeUid: this.params.uuid, userAuthority: this.state.authority });
  }

  addMember(): void {
    if (this.state.authority === 'user') events.emit('show_modal_tips', 0);
    else this.navigation.navigate('AddMember', { homeUid: this.params.uuid });
  }

  async share(): Promise<void> {
    if (!(await HttpUtil.hasNetwork())) return;
    const code = await withProgress(createShareCode(this.params.uuid));
    if (code.ok) this.setState({ qrValue: code.reply, question: 'share' });
    else toastShort(code.error);
  }

  async moveOwnership(): Promise<void> {
    const { receiver } = this.state;
    this.ask();
    if (!receiver || !(await HttpUtil.hasNetwork())) return;
    events.emit('loading', LoadingKind.CHANGE_HOME);
    const outcome = await withProgress(moveOwnership(this.params.uuid, receiver));
    events.emit('loading', LoadingKind.NONE);
    if (!outcome.ok) toastShort(outcome.error);
    void this.load();
  }

  async leave(typedName: string): Promise<void> {
    // A keyboard may have added a space to either of them, which nobody sees.
    if (!typedName || typedName.trim() !== this.savedName.trim()) return void refuse('leave_home_tips3');
    this.ask();
    events.emit('loading', LoadingKind.CHANGE_HOME);
    const homeUserUid = this.state.homeUserUid || (await this.loadRole());
    const outcome = homeUserUid ? await withProgress(leaveHome(this.params.uuid, homeUserUid)) : undefined;
    events.emit('loading', LoadingKind.NONE);
    if (!outcome?.ok) return toastShort(outcome?.error ?? MessageCatalog.t('check_net'));
    forgetHomeOf(this.params.uuid);
    this.navigation.goBack();
  }

  async handOver(name: string, account: string): Promise<void> {
    if (!(await handOver(this.params.uuid, name, account))) return;
    this.ask();
    this.navigation.goBack();
  }

  async sendCode(): Promise<void> {
    await sendOwnerCode(this, HomeApiV5Table.sendCaptchaWhenDeleteHomeWithOwner, this.params.uuid);
  }

  /** `captcha`: the code that was sent to the owner. A home with an owner can't be removed without it. */
  async remove(captcha?: string): Promise<void> {
    const home = { homeUid: this.params.uuid };
    if (!this.isCurrent || this.isPending('removal')) return;
    // One request at a time, however often the button is touched.
    this.after('removal', REMOVAL_MS, () => {});
    const { error } = await withProgress(
      captcha === undefined ? HomeApiV5Table.homeNoOwnerDelete(home) : HomeApiV5Table.homeWithOwnerDelete(home, { captcha }),
    );
    this.cancel('removal');
    if (error) return toastShort(error);
    this.ask();
    await withProgress(clearDeletedHome(home.homeUid, captcha !== undefined));
    this.navigation.goBack();
  }

  cancelRemoval(): void {
    this.ask();
    forgetOwnerCode(this);
  }

  connect(): void {
    void this.homeSwitch.start({ uuid: this.params.uuid, name: this.savedName }, this.params.meshs ?? []);
  }
}
