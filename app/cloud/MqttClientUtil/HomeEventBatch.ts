import type { HomeEventRecord } from '../../core/types/remote';
import { forgetReads } from '../HttpUtil/attempt';

const COLLECT_MS = 2000;

/** The kinds of records, by their older and newer names on the server. */
const kinds = [
  'AirSystem', 'meshAirSystem', 'AirSystem2', 'AirSystem2Device', 'AirSystem2DevicePanel', 'Device', 'homeDevice', 'DeviceButton', 'homeDeviceButton',
  'DeviceUnit', 'homeDeviceUnit', 'DeviceUnitAttr', 'homeDeviceUnitAttr', 'DeviceUnitGroup', 'homeDeviceUnitGroup', 'Group', 'homeGroup', 'Rhythm', 'homeRhythm',
  'Scene', 'homeScene', 'AdvanceSceneSimple', 'AdvanceSceneDetail', 'meshAdvanceScene', 'Gateway', 'MeshGateway', 'Home', 'Mesh',
] as const;
export type HomeEventKind = (typeof kinds)[number];

const IGNORED = ['DeviceButton', 'GroupVersion', 'homeDeviceUnitGroup', 'homeGroupVersion'];
const UNITS = ['DeviceUnit', 'DeviceUnitAttr', 'homeDeviceUnit', 'homeDeviceUnitAttr'];
const DEVICES = ['Device', 'homeDevice'];
const GROUPS = ['Group', 'homeGroup'];
const GATEWAYS = ['Gateway', 'MeshGateway'];

function isIgnored({ resourceType, action, version }: HomeEventRecord): boolean {
  return !(kinds as readonly string[]).includes(resourceType) || IGNORED.includes(resourceType)
    || (GROUPS.includes(resourceType) && action === 'create')
    || (version === 2 && resourceType === 'DeviceUnitAttr');
}

/** One notice for each kind of list. The first also reloads the devices' units and groups. */
const all: readonly HomeEventRecord[] = [
  { resourceType: 'Device', action: 'delete' },
  ...['Group', 'Scene', 'Rhythm', 'AirSystem', 'AdvanceSceneSimple', 'AdvanceSceneDetail', 'Gateway', 'Mesh', 'Home'].map(resourceType => ({ resourceType, action: 'update' })),
];

/** Editing a home causes many notices. After two seconds without a new one, one of each kind is passed on. */
export class HomeEventBatch {
  private notices: HomeEventRecord[] = [];
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly onNotice: (notice: HomeEventRecord) => void) {}

  add(notice: HomeEventRecord): void {
    // Also for ignored notices: running requests may return what was there before the change.
    forgetReads();
    if (isIgnored(notice)) return;
    this.merge(notice);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      const { notices } = this;
      this.clear();
      notices.forEach(this.onNotice);
    }, COLLECT_MS);
  }

  /** Adds a notice of each kind, as changes are not reported later if the phone wasn't connected. */
  addMissed(): void {
    for (const notice of all) this.add({ ...notice });
  }

  clear(): void {
    clearTimeout(this.timer);
    this.notices = [];
  }

  private merge(notice: HomeEventRecord): void {
    const { resourceType, action } = notice;
    const isUnit = UNITS.includes(resourceType);
    const first = this.notices.find(other => other.resourceType === resourceType);
    if (!first) {
      // A change of the units' groups reloads the units too.
      if (!isUnit || !this.notices.some(other => other.resourceType === 'DeviceUnitGroup')) this.notices.push(notice);
      return;
    }
    // A gateway that restarts goes offline and online within a moment, so the last state counts.
    const isPresence = GATEWAYS.includes(resourceType) && (action === 'online' || action === 'offline');
    if (isPresence || (DEVICES.includes(resourceType) && action === 'delete') || (isUnit && action === 'update')) first.action = action;
  }
}
