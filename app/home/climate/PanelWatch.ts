import { afterIndoorChange, afterIndoorUnits, afterItems } from '../../commands/airReports';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import type { Screen } from '../../core/Screen';
import type { AirUnit } from '../../core/types/air';
import type { VendorReply } from '../../core/types/vendor';
import { senderAddress } from '../../mesh/control/sender';
import { mayEdit } from '../../mesh/devices/lookups';
import { unitsNow, watchUnits } from '../../mesh/devices/units';
import { areIndoorUnitsChanged, indoorUnitChanged, indoorUnits, panelAirTypes, readAirStatus } from '../../mesh/frames/airPanels';
import { addDeviceGroups } from '../configuration/configurationGroups';
import { cachedCloudUnits, recordOfUnit } from '../data/cloudUnits';
import { addAirHvacUnit } from '../lists/RoomDataUtil/hvac';
import { isSameAirUnit } from './airUnits';
import type { PanelControlledUnits } from './PanelControlledUnits';
import { airPanels, panelUnits, unitOfReport } from './panelUnits';

/** Records change in bursts. */
const BURST_MS = 100;
/** The server saves the records of several new units one by one. */
const LAST_RECORD_MS = 1000;
/** Many gateway panels answer one request, each in several frames. */
const LAST_FRAME_MS = 1000;
const ANSWER_MS = 3000;
const ATTEMPTS = 3;

const isOnline = (btAddr: string): boolean => !!unitsNow().device(btAddr);

const panelsInMesh = (): string =>
  AppGlobals.ALL_DEVICES_UNITS.filter(({ apperanceType }) => apperanceType === AppGlobals.AIR_HVAC_TYPE).map(({ controlId }) => controlId).join();

/** The air units of one type that panels on the mesh drive, as long as a page shows them. */
export class PanelWatch {
  units: readonly AirUnit[] = [];
  private airType = 0;
  private online?: string;
  private asked: readonly string[] = [];
  private readonly answered = new Set<string>();

  constructor(private readonly page: Screen<object>, private readonly driven: PanelControlledUnits, private readonly onChange: () => void) {}

  listen(airType: number): void {
    const { page } = this;
    this.airType = airType;
    const readSoon = () => page.after('air panels', BURST_MS, () => this.read());
    page.on('air_hvac_setting', reply => this.hear(reply));
    page.on('home_device_unit_group', readSoon);
    page.on('home_device', readSoon);
    page.on('delete_device', btAddr => this.forget(btAddr));
    page.on('aircondition_change', () => page.after('air states', BURST_MS, () => this.ask()));
    // Not the event `air_hvac`, which may be missing when the phone connects through the cloud.
    page.addCleanup(watchUnits(() => {
      // Also called when a lamp changes.
      const online = panelsInMesh();
      if (online !== this.online) readSoon();
      this.online = online;
    }));
    this.read();
  }

  change(units: readonly AirUnit[]): void {
    this.units = units;
    this.onChange();
  }

  private forget(btAddr: string): void {
    // The units that the panel drove are listed separately again.
    this.driven.put(btAddr, []);
    this.change(this.units.filter(({ id }) => id !== btAddr));
  }

  private read(): void {
    const records = cachedCloudUnits();
    if (!records) return;
    const known = this.units;
    this.change(panelUnits(records, this.airType, { isOnline, known }));
    // Includes panels without a unit here: a new panel's units are hidden until it has reported them.
    const online = airPanels(records).filter(isOnline);
    const found = online.filter(btAddr => !this.asked.includes(btAddr));
    this.asked = online;
    for (const btAddr of found) {
      this.answered.delete(btAddr);
      if (unitsNow().device(btAddr)!.group.length) continue;
      // Requests are sent to this group. The panel's room is included, as the cloud copies the panel's groups.
      const { group = [] } = recordOfUnit(records.ofDevice.get(btAddr), AppGlobals.UNIT0) ?? {};
      addDeviceGroups(btAddr, AppGlobals.UNIT0, [...new Set([AppGlobals.CURTAIN_GROUP_NUM, ...group])]);
    }
    const isNew = (unit: AirUnit) => unit.isLine && unit.visible && !known.some(other => isSameAirUnit(unit, other));
    if (found.length) this.ask();
    // The panel's last report skipped this unit, which was hidden then.
    else if (this.units.some(isNew)) this.page.after('air states', LAST_RECORD_MS, () => this.ask());
  }

  private ask(attempts = ATTEMPTS): void {
    AirUtil.getAirsSetting();
    if (this.units.some(({ id }) => AirUtil.isAirIraccGateway(String(id)))) AirUtil.getAirsIraccSetting();
    // After a lost answer, a unit that is on would be shown as off.
    this.page.after('air answers', ANSWER_MS, () => {
      if (attempts > 1 && this.asked.some(btAddr => !this.answered.has(btAddr))) this.ask(attempts - 1);
    });
  }

  private hear(reply: VendorReply): void {
    const { data } = reply;
    const btAddr = senderAddress(reply);
    if (this.driven.hear(reply)) this.onChange();
    else if (readAirStatus(data)) this.hearPanel(btAddr, data);
    else if (this.airType !== AirUtil.TYPE_AC) return;
    else if (areIndoorUnitsChanged(data)) AirUtil.getAirIraccSetting(btAddr);
    else if (indoorUnitChanged.read(data)) this.change(afterIndoorChange(this.units, btAddr, data));
    else if (indoorUnits.read(data)) {
      this.answered.add(btAddr);
      this.change(afterIndoorUnits(this.units, btAddr, data, unitOfReport(btAddr)));
      this.page.after('air indoor units', LAST_FRAME_MS, () => this.driven.askPanels());
    }
  }

  private hearPanel(btAddr: string, data: readonly number[]): void {
    if (AirUtil.isAirIraccGateway(btAddr)) return;
    this.answered.add(btAddr);
    const { airTypes, isChangeWorkMode } = panelAirTypes.read(data)?.value?.workMode ?? {};
    // Makes the panel's other units visible, too.
    if (mayEdit()) for (const airType of airTypes ?? []) void addAirHvacUnit(btAddr, airType - 1);
    this.change(this.units.map(unit => (unit.id !== btAddr ? unit : {
      ...afterItems(unit, readAirStatus(data)!), isLine: true,
      ...(airTypes && { airTypeData: airTypes, isChangeWorkMode, visible: airTypes.includes(unit.airType) }),
    })));
  }
}
