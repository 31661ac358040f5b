import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MainTab } from '../../../core/mainFrame';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { addNetwork } from '../../../home/newHome/addNetwork';
import { BleUtil } from '../../../mesh/BleUtil';
import { usualRooms } from '../../../mesh/demo/demoHome';
import { BusyTip, hideBusy, showBusy } from '../../account/busy';

export const PASSWORD_LENGTH = 4;
const ADDING_MS = 60_000;

interface AddHomeState {
  name: string;
  password: string;
  rooms: { name: string; checked: boolean }[];
  isAdding: boolean;
}

/** A further network for the current home. */
export class AddHome extends Screen<AddHomeState, { tag?: string }> {
  state: AddHomeState = { name: '', password: '', rooms: usualRooms().map(name => ({ name, checked: true })), isAdding: false };

  toggle(name: string): void {
    this.setState({ rooms: this.state.rooms.map(room => (room.name === name ? { ...room, checked: !room.checked } : room)) });
  }

  async add(): Promise<void> {
    const { name, password, rooms, isAdding } = this.state;
    if (isAdding || !BleUtil.isName(name, AppGlobals.DEVICE_NAME_LENGTH)) return;
    if (password.length !== PASSWORD_LENGTH) return void refuse('toast11');
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.setState({ isAdding: true });
    showBusy(this, BusyTip.CREATING, ADDING_MS);
    const refusal = await addNetwork(name, password, rooms.filter(({ checked }) => checked).map(room => room.name), () => this.isMounted);
    hideBusy(this);
    this.setState({ isAdding: false });
    if (!this.isMounted) return;
    if (refusal) return toastShort(refusal);
    if (this.params.tag !== 'CreateHome') events.emit('tab', MainTab.HOME);
    this.navigation.navigate('Main', { tag: 'AddHome' });
  }
}
