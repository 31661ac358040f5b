import { ConfigStore, storedText } from '../../../core/ConfigStore';
import type { HomekitMesh } from '../../../core/types/home';
import { joinAlone, keepMeshes, meshIdOf, storeMesh } from '../../../home/homekit/meshes';
import { closeHome } from '../../../home/transports/leaveAccount';
import { QxBleApi, type BridgeEvents, type HomekitAccessory, type HomekitHome } from '../../../mesh/QxBleApi';
import type { Light } from './Light';
import { gatewayIn, type Rooms } from './rows';

const aboutHomes = [
  'onHomekitAddHome', 'onHomekitRemoveHome', 'onHomekitHomeNameChanaged', 'onHomekitAddRoom', 'onHomekitRemoveRoom', 'onHomekitRoomNameChanged',
] as const;
const aboutAccessories = ['onHomekitAccessoryStatusChanged', 'onHomekitAccessoryNameChanged'] as const;

/** Debounced: users who move one accessory in Apple Home often move more. */
const MOVING_MS = 1000;
const ANSWER_MS = 5000;

const askHomes = (): void => QxBleApi.allHomes(true);

/** The homes and rooms of Apple Home, and the mesh that belongs to the chosen one. */
export class AppleHome {
  /** The rooms of the chosen home, with their accessories. */
  rooms: Rooms = [];
  private meshId = '';
  /** The home whose rooms were requested, and whether they must be requested again. */
  private asked = '';
  private isAskedAgain = false;

  constructor(private readonly page: Light) {}

  get gateway(): HomekitAccessory | undefined {
    return gatewayIn(this.rooms);
  }

  listen(): void {
    const { page } = this;
    const done = (event: (typeof aboutHomes | typeof aboutAccessories)[number] | 'onHomekitAccessoryRoomChanged', step: () => void) => {
      page.addCleanup(QxBleApi.on(event, ({ status }) => status === 0 && step()));
    };
    page.addCleanup(QxBleApi.on('onHomekitAllHomes', homes => this.takeHomes(homes)));
    page.addCleanup(QxBleApi.on('onHomekitAllRooms', reply => this.takeRooms(reply)));
    for (const event of aboutHomes) done(event, askHomes);
    for (const event of aboutAccessories) done(event, () => this.askRooms());
    done('onHomekitAccessoryRoomChanged', () => page.after('homes', MOVING_MS, askHomes));
    askHomes();
  }

  /** One at a time: the answer does not say which home it is about. */
  askRooms(): void {
    const { page } = this;
    const { home } = page.state;
    this.isAskedAgain = page.isPending('rooms');
    if (!home || this.isAskedAgain) return;
    this.asked = home.uuid;
    page.after('rooms', ANSWER_MS, () => this.askRooms());
    QxBleApi.allRooms(home.name, true);
  }

  choose({ uuid }: HomekitHome): void {
    if (uuid === this.page.state.home?.uuid) return;
    ConfigStore.putValue('homekitHomeUuid', uuid);
    askHomes();
  }

  private takeHomes(homes: readonly HomekitHome[]): void {
    const { page } = this;
    const meshes = keepMeshes(homes);
    const uuid = storedText('homekitHomeUuid') || (homes.find(({ primary }) => primary) ?? homes.at(0))?.uuid;
    if (uuid) ConfigStore.putValue('homekitHomeUuid', uuid);
    const home = homes.find(known => known.uuid === uuid);
    if (home?.uuid !== page.state.home?.uuid) this.leave();
    page.setState({ homes, home });
    const mesh = meshes.find(known => known.uuid === uuid);
    if (mesh) this.join(mesh);
    this.askRooms();
    page.build();
  }

  private takeRooms({ rooms }: BridgeEvents['onHomekitAllRooms']): void {
    const { page } = this;
    const { home } = page.state;
    const isOther = page.isPending('rooms') && this.asked !== home?.uuid;
    page.cancel('rooms');
    if (!home) return;
    if (isOther) return this.askRooms();
    this.rooms = rooms;
    page.setState({ isRead: true });
    if (this.gateway) this.joinOf(this.gateway.btAddr);
    page.build();
    if (this.isAskedAgain) this.askRooms();
  }

  /** Joins the mesh that the gateway belongs to. */
  joinOf(gateway: string): void {
    const { home } = this.page.state;
    const meshId = meshIdOf(gateway);
    if (home && meshId) this.join(storeMesh(home, meshId));
  }

  private join(mesh: HomekitMesh): void {
    if (mesh.meshId === this.meshId) return;
    this.meshId = mesh.meshId;
    joinAlone(mesh);
  }

  /** Leaves the mesh, as the next home may have no gateway, and so no mesh. */
  private leave(): void {
    this.rooms = [];
    this.page.accessories.forget();
    this.page.setState({ isRead: false, isJoinMesh: false });
    if (!this.meshId) return;
    this.meshId = '';
    closeHome();
  }
}
