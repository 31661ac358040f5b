import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MainTab } from '../../../core/mainFrame';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { HomeCreation } from '../../../home/newHome/HomeCreation';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { isOnBluetooth } from '../../../mesh/transport/transport';
import { BusyTip, hideBusy, showBusy } from '../../account/busy';

/** Long enough for each request to be retried a few times. */
const CREATING_MS = 60_000;

interface CreateHomeState {
  name: string;
  isCreating: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    CreateHome: { tag?: string };
  }
}

export class CreateHome extends Screen<CreateHomeState, { tag?: string }> {
  state: CreateHomeState = { name: '', isCreating: false };

  private readonly creation = new HomeCreation();
  /** The phone left its mesh for the new one. */
  private hasLeft = false;

  protected override mounted(): void {
    this.hasLeft = AppGlobals.JOIN_MESH === 1 && isOnBluetooth() && !isDemo();
    if (this.hasLeft) QxBleApi.exitNet();
  }

  /** If no home was created, the phone returns to its mesh. */
  protected override unmounted(): void {
    if (this.hasLeft) QxBleApi.joinNet();
  }

  async create(): Promise<void> {
    const { name, isCreating } = this.state;
    if (isCreating) return;
    if (!name) return void refuse('please_input_home_name');
    if (name.toUpperCase() === AppGlobals.DEMO_NET_NAME) return this.open(MeshUtil.saveDemo);
    this.setState({ isCreating: true });
    showBusy(this, BusyTip.CREATING, CREATING_MS);
    const refusal = await this.creation.create(name);
    hideBusy(this);
    this.setState({ isCreating: false });
    // If the user has left the page, the new home appears in the list.
    if (!this.isMounted) return void HttpUtil.getHomeList();
    if (refusal) return toastShort(refusal);
    this.open(() => this.creation.enter());
  }

  private open(enter: () => void): void {
    this.hasLeft = false;
    enter();
    events.emit('tab', MainTab.HOME);
    this.navigation.navigate('Main', { tag: 'CreateHome' });
  }
}
