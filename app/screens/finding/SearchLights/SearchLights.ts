import { AppGlobals } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import { readHome } from '../../../core/homeDocuments';
import { Screen } from '../../../core/Screen';
import { Timers } from '../../../core/Timers';
import { readRooms, type Room } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { isIos } from '../../../platform/os';
import { toggleShown } from '../../lights/tiles/control';
import type { UnitTile } from '../../lights/tiles/types';
import { roomUnits } from '../../lights/tiles/units';
import { nearestFirst, type Signal } from './nearest';

interface SearchLightsState {
  /** How many lamps a search picks. */
  count: number;
  /** The nearest first. Undefined while the phone is scanning. */
  lamps?: readonly UnitTile[];
}

const LISTENING_MS = isIos ? 2000 : 5000;
const ALL_LIGHTS = 0;
const RELEASED = 1;

/** A search goes on after its page has closed: it has changed the white of all lamps, and must still mark the nearest. */
const timers = new Timers();

const isOwnMesh = (id: string): boolean => AppGlobals.HOME_MESH_LIST.some(({ meshId }) => String(meshId) === id);

/** Finds the lamps of the home that are nearest to the phone, and marks them by their light. */
export class SearchLights extends Screen<SearchLightsState> {
  state: SearchLightsState = { count: 8 };
  private signals: Signal[] = [];
  private rooms: readonly Room[] = [];

  protected override mounted(): void {
    this.addCleanup(QxBleApi.on('onMeshDeviceFound', nodes => void this.signals.push(...nodes.filter(({ homeid }) => isOwnMesh(homeid)))));
    this.addCleanup(QxBleApi.on('onHomeidDeviceFound', node => void this.signals.push(node)));
    void readRooms('light').then(rooms => (this.rooms = [...(rooms ?? [])].sort(BleUtil.dataSort)));
    this.search();
  }

  search(): void {
    this.signals = [];
    this.setState({ lamps: undefined });
    // Sets all lamps to one end of their whites. Those that are found get the other end. Levels stay.
    MeshUtil.temperatureGroup(ALL_LIGHTS, 5, 0, RELEASED);
    QxBleApi.scanMeshDevies(1);
    const isSameMesh = sameMeshCheck();
    timers.after('listening', LISTENING_MS, () => {
      QxBleApi.scanMeshDevies(0);
      if (!isSameMesh()) return;
      const lamps = nearestFirst(this.lampsOfHome(), this.signals).slice(0, this.state.count);
      for (const { controlId, index } of lamps) MeshUtil.temperature(controlId, index, 100, 100, RELEASED);
      this.setState({ lamps });
    });
  }

  /** The lamps that the mesh reaches. Each shows its rooms after the name, every room in its own brackets. */
  private lampsOfHome(): UnitTile[] {
    const kinds = [AppGlobals.LIGHT_TYPE];
    return roomUnits(MeshUtil.initAllDevicesByType(kinds), readHome('homeDeviceUnitGroups')?.deviceUnits ?? [], { kinds }, false)
      .filter(({ isLine }) => isLine)
      .sort(BleUtil.dataSort)
      .map(lamp => ({ ...lamp, groupName: this.rooms.filter(({ roomId }) => lamp.group.includes(roomId)).map(({ name }) => name).join(')(') }));
  }

  toggle(lamp: UnitTile): void {
    toggleShown(lamp, 'icon');
  }

  edit(): void {
    this.navigation.navigate('SearchLightsSetting', { data: this.state.lamps ?? [] });
  }
}
