import { AppGlobals } from '../../../core/AppGlobals';
import { readJson } from '../../../core/ConfigStore';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { busControl, BusFrame, busLevel, busStatus, busStatusRequest, changeOne, switchedValue } from '../../../mesh/frames/busGateways';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { ListSorting, type SortedState } from '../../ListSorting';
import { ALL_DEVICES, changeBus, idByte, isSameChannel, UNSET, withChannel, withRoom } from '../busDocument';
import { channelsIn, roomTabs, withStatus, type RoomTab, type ShownChannel } from './channels';

declare module '../../../core/routes' {
  interface RouteParams {
    Devices: undefined;
  }
}

interface DevicesState extends SortedState<ShownChannel> {
  /** None while no system has a channel. */
  tabs: RoomTab[];
  roomId: number;
  channels: ShownChannel[];
  dialog?: 'menu' | 'edit';
}

const PORT = 7000;
/** Reports are ignored this long after a switch, as the gateway's immediate answer may still contain the old state. */
const IGNORE_REPORTS_MS = 10;

/** The room that the page shows when it is opened again. */
let lastRoom = UNSET;

/** Switches and dims the channels behind the bus gateways. */
export class Devices extends Screen<DevicesState> {
  state: DevicesState = { tabs: [], roomId: lastRoom, channels: [] };
  /** The dialogs are about this one. */
  chosen?: ShownChannel;
  /** Ids of the gateways that have answered. */
  private connected: number[] = [];

  readonly sorting = new ListSorting<ShownChannel>(this, sorted => {
    changeBus(document => sorted.reduce((changed, channel, sort) => withChannel(changed, channel, { sort }), document));
    return Promise.resolve(undefined);
  }, async () => true);

  protected override mounted(): void {
    this.on('sort', () => this.load());
    this.addCleanup(QxBleApi.on('onSocketSuccess', address => this.found(address)));
    this.addCleanup(QxBleApi.on('onSocketFail', address => this.lost(address)));
    this.addCleanup(QxBleApi.on('onSocket', data => this.hear(data)));
    for (const { gatewayIp } of readJson('busSystem')?.system ?? []) if (gatewayIp !== UNSET) QxBleApi.startSocket(String(gatewayIp), PORT);
    this.load();
  }

  protected override unmounted(): void {
    QxBleApi.closeSocket();
  }

  load(): void {
    const tabs = roomTabs(readJson('busSystem'));
    const { roomId } = this.state;
    this.setState({ tabs });
    this.show(tabs.some(tab => tab.roomId === roomId) ? roomId : tabs[0]?.roomId ?? UNSET);
  }

  openRoom({ roomId }: RoomTab): void {
    this.show(roomId);
    toastShort(String(this.state.channels.length));
  }

  /** The state of newly shown channels is unknown until their gateway has reported it. */
  private show(roomId: number): void {
    lastRoom = roomId;
    const channels = channelsIn(readJson('busSystem'), roomId).map(channel => {
      const { isLine, onOff, level } = this.state.channels.find(isSameChannel(channel)) ?? channel;
      return { ...channel, isLine, onOff, level };
    });
    this.setState({ roomId, channels, sorted: this.state.sorted && channels });
    for (const id of this.connected) this.askStatus(id);
  }

  // gateways

  private askStatus(id: number): void {
    QxBleApi.send(BusFrame.make(busStatusRequest.make({ id })));
  }

  private gatewayAt(address: string): number | undefined {
    const system = readJson('busSystem')?.system.find(({ gatewayIp }) => String(gatewayIp) === address);
    return system && idByte(system.gatewayId);
  }

  private found(address: string): void {
    const id = this.gatewayAt(address);
    if (id === undefined) return;
    this.connected = [...this.connected.filter(other => other !== id), id];
    this.askStatus(id);
  }

  private lost(address: string): void {
    const id = this.gatewayAt(address);
    this.connected = this.connected.filter(other => other !== id);
    this.update(({ gatewayId }) => idByte(gatewayId) === id, { isLine: false });
  }

  private hear(data: string): void {
    if (this.isPending('deaf')) return;
    const told = BusFrame.read(BleUtil.str2Bytes(data) ?? []).flatMap(payload => busStatus.read(payload) ?? []);
    if (told.length) this.setState({ channels: told.reduce(withStatus, this.state.channels) });
  }

  private update(isMeant: (channel: ShownChannel) => boolean, change: Partial<ShownChannel>): void {
    this.setState({ channels: this.state.channels.map(channel => (isMeant(channel) ? { ...channel, ...change } : channel)) });
  }

  // channels

  /** False when the channel cannot be reached. */
  private send({ gatewayId, moduleId, apperanceType, deviceId, isLine }: ShownChannel, value: number): boolean {
    const [id, module] = [gatewayId, moduleId].map(idByte);
    if (!isLine || id === undefined || module === undefined) return refuse('toast21');
    QxBleApi.send(BusFrame.make(busControl.make({ id, moduleId: module, values: changeOne(apperanceType, deviceId, value) })));
    return true;
  }

  toggle(channel: ShownChannel): void {
    const onOff = !channel.onOff;
    if (!this.send(channel, switchedValue(channel.apperanceType, onOff))) return;
    this.after('deaf', IGNORE_REPORTS_MS, () => {});
    this.update(isSameChannel(channel), { onOff, level: onOff ? 100 : 0 });
  }

  /** False when the channel cannot be reached. */
  dim(channel: ShownChannel, percent: number): boolean {
    return this.send(channel, busLevel(percent));
  }

  openMenu(channel: ShownChannel): void {
    this.chosen = channel;
    this.setState({ dialog: 'menu' });
  }

  closeDialog(): void {
    this.setState({ dialog: undefined });
  }

  /** On the tab of all rooms, channels that have a room can't be moved to another one. */
  get canMove(): boolean {
    return !this.chosen?.groupName;
  }

  edit({ name, roomId, newRoom }: { name: string; roomId: number; newRoom: string }): void {
    const { chosen } = this;
    if (!chosen) return;
    if (!name) return void refuse('modal_txt7');
    if (newRoom && !BleUtil.isName(newRoom, AppGlobals.GROUP_NAME_LENGTH)) return;
    changeBus(document => {
      const target = newRoom ? withRoom(document, newRoom, 2) : { document, roomId };
      const isMoved = this.canMove && target.roomId !== ALL_DEVICES && target.roomId !== this.state.roomId;
      return withChannel(target.document, chosen, isMoved ? { name, groups: [ALL_DEVICES, target.roomId] } : { name });
    });
    this.closeDialog();
    this.load();
  }

  startSorting(): void {
    this.sorting.start(this.state.channels);
  }

  async saveOrder(): Promise<void> {
    if (await this.sorting.save()) this.load();
  }

  openRooms(): void {
    this.navigation.navigate('AddRoom');
  }

  override onBack(): boolean {
    return this.sorting.cancel();
  }
}
