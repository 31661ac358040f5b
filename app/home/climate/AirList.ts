import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import type { Screen } from '../../core/Screen';
import type { AirUnit } from '../../core/types/air';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { readRooms, type Room } from '../lists/roomLists';
import { arranged, inRooms, isSameAirUnit } from './airUnits';
import { GatewayReader } from './GatewayReader';
import { PanelControlledUnits } from './PanelControlledUnits';
import { PanelWatch } from './PanelWatch';

interface About {
  systemType: string;
  /** Type of the units that panels drive; if undefined, these are left out. */
  airType?: number;
  /** An air gateway that was just added. */
  awaited?: string;
}

/** Many panels answer one request; their replies are shown together. */
const TOGETHER_MS = 50;
/** The server reports each changed record separately. */
const BURST_MS = 500;
/** Time until the home gateway (`lan`), or the server behind it (`cloud`), knows what a panel drives now. */
const BINDING_MS = { lan: 1000, cloud: 6000 };

/** The home's air units of one kind, behind gateways and panels alike, kept up to date while a page shows them. */
export class AirList {
  /** Units that a panel drives are marked with `bind`. */
  units: readonly AirUnit[] = [];
  private rooms: readonly Room[] = [];
  private readonly driven = new PanelControlledUnits();
  private readonly gateways: GatewayReader;
  private readonly panels: PanelWatch;

  constructor(private readonly page: Screen<object>, private readonly onChange: () => void) {
    const showSoon = () => {
      if (!page.isPending('air list')) page.after('air list', TOGETHER_MS, () => this.show());
    };
    this.gateways = new GatewayReader(page, this.driven, showSoon);
    this.panels = new PanelWatch(page, this.driven, showSoon);
  }

  /** True while units are still expected. */
  get isWaiting(): boolean {
    const { added, reading } = this.gateways;
    return added?.state === 'awaited' || (added?.state !== 'silent' && !!reading && !this.units.length);
  }

  /** Name of the new air gateway if it doesn't answer. */
  get silentGateway(): string | undefined {
    const { added } = this.gateways;
    return added?.state === 'silent' ? added.name : undefined;
  }

  /** True if neither gateway nor server answers and no units are known. */
  get hasLoadFailed(): boolean {
    return this.gateways.server === 'silent' && !this.units.length;
  }

  open({ systemType, airType, awaited }: About): void {
    const { page, gateways, panels } = this;
    const { SYSTEM_AIR, SYSTEM_ORVANE } = AppGlobals;
    const readRoomNames = () => void readRooms('light').then((rooms = []) => {
      this.rooms = rooms;
      this.show();
    });
    page.on('home_group', readRoomNames);
    readRoomNames();
    if (airType) panels.listen(airType);
    if (systemType !== SYSTEM_AIR && systemType !== SYSTEM_ORVANE) return;
    if (awaited !== undefined) gateways.expect(awaited);
    page.on('aircondition_change', () => {
      if (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY) this.refresh();
    });
    page.on('update_air_setting', ({ unit, taken }) => gateways.take(unit, taken));
    page.on('gate_way_ip', () => this.refresh());
    page.on('home_air_system_devices', () => page.after('air records', BURST_MS, () => this.refresh()));
    page.on('hvac_bind_iracc', () => page.after('air bindings', BINDING_MS[RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY ? 'lan' : 'cloud'], () => this.refresh()));
    this.refresh();
  }

  refresh(): void {
    void this.gateways.read();
  }

  /** Applies a name or room that was changed on the unit's own page. */
  take(left: AirUnit): void {
    const { name, roomId } = left;
    this.gateways.take(left, { name, roomId });
    this.panels.change(this.panels.units.map(unit => (isSameAirUnit(unit, left) ? { ...unit, name, roomId } : unit)));
  }

  private show(): void {
    // Stored in the sources, so that an unchanged unit stays the same object.
    for (const source of [this.gateways, this.panels]) source.units = marked(inRooms(source.units, this.rooms), this.driven);
    const shown = new Set(this.units);
    this.units = arranged([...this.gateways.units, ...this.panels.units].filter(({ visible }) => visible), this.rooms);
    this.onChange();
    const news = this.units.filter(unit => !shown.has(unit));
    if (news.length) events.emit('air_change', news);
  }
}

function marked(units: readonly AirUnit[], driven: PanelControlledUnits): AirUnit[] {
  return units.map(unit => {
    const bind = unit.type === 'HVAC' ? driven.has(String(unit.id), unit.airIndex) : driven.has(unit.airSystemName, unit.id);
    return bind === unit.bind ? unit : { ...unit, bind };
  });
}
