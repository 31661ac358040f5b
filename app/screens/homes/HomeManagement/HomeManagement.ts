import { events } from '../../../core/events';
import { isProvider } from '../../../core/conditions';
import { HomeChange } from '../../../core/HomeChange';
import { askMissingPermissions } from '../../../core/permissions';
import { Screen } from '../../../core/Screen';
import { finishNewHome } from '../../../home/newHome/HomeCreation';
import { HttpUtil } from '../../../home/HttpUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { HOME_CREATE, readUserAuthorities, UserAuthorities } from '../../account/userAuthorities';
import { accountHomes, type HomeListRow } from '../homeList';
import { HomeSwitch } from '../switching/HomeSwitch';
import { FoundHomes } from './FoundHomes';

interface Params {
  /** "Page1": the home tab wants a home to open. */
  tag?: string;
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    HomeManagement: Params;
  }
}

interface State {
  /** Undefined while a provider's phone is still scanning. */
  data?: HomeListRow[];
  isRefreshing: boolean;
  mayCreate: boolean;
}

const REFRESH_MS = 2000;
const OWNER_UNKNOWN = 0;

/** A home without a mesh is still being made. */
const countFinished = () => accountHomes().filter(({ meshs }) => meshs.length).length;

const mayCreate = () => isProvider() && UserAuthorities.USER_AUTHORITIES.includes(HOME_CREATE);

/** The homes of the account. A service provider sees those nearby, and chooses here where to work. */
export class HomeManagement extends Screen<State, Params> {
  override state: State = { data: isProvider() ? undefined : accountHomes(), isRefreshing: false, mayCreate: mayCreate() };

  readonly homeSwitch = new HomeSwitch(this, () => events.emit('home_manage_join', OWNER_UNKNOWN));
  private readonly found = new FoundHomes(this, data => this.setState({ data }), () => this.state.data ?? this.setState({ data: [] }));
  /** A home was renamed, left or deleted on a page above this one. */
  private isOutdated = false;
  private finished = countFinished();

  protected override mounted(): void {
    this.homeSwitch.listen();
    this.on('create', change => change === HomeChange.GONE && this.rebuild());
    this.on('delete_home', () => void (this.isOutdated = true));
    this.on('update_mesh_name', () => void (this.isOutdated = true));
    this.on('home_list', () => this.listChanged());
    void finishNewHome();
    if (!isProvider()) {
      // Someone else may have given the user a home since the list was loaded.
      void HttpUtil.getHomeList();
      return this.rebuild();
    }
    this.found.listen();
    this.found.scan();
    if (!UserAuthorities.USER_AUTHORITIES.length) void readUserAuthorities().then(() => this.setState({ mayCreate: mayCreate() }));
  }

  protected override unmounted(): void {
    this.params.callback?.();
    events.emit('add_mesh', 0);
  }

  private rebuild(): void {
    if (!isProvider()) this.setState({ data: accountHomes() });
  }

  private listChanged(): void {
    const finished = countFinished();
    // A home that was finished after the user had left its page is found now.
    if (isProvider() && (this.isOutdated || finished > this.finished)) this.found.scan();
    this.isOutdated = false;
    this.finished = finished;
    this.rebuild();
  }

  refresh(): void {
    this.setState({ isRefreshing: true });
    this.after('refresh', REFRESH_MS, () => this.setState({ isRefreshing: false }));
    void HttpUtil.getHomeList();
    if (isProvider() && !askMissingPermissions()) this.found.scan();
  }

  choose(row: HomeListRow): void {
    if (isProvider() && this.params.tag === 'Page1') return void this.homeSwitch.start(row, row.meshs);
    this.navigation.navigate('HomeDetails', { ...row, callback: () => {} });
  }

  createHome(): void {
    QxBleApi.stopScanNet(0);
    this.navigation.navigate('CreateHome', { tag: 'HomeManagement' });
  }
}
