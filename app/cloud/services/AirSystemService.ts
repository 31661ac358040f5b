import { AppGlobals } from '../../core/AppGlobals';
import type { AirSystemRecord, CloudReply } from '../../core/types/cloud';
import { AirSystemConsts, hasManyIraccSystems } from '../AirSystemConsts';
import type { AirSystem2DevicePanelBindReqImpl, AirSystem2DevicePanelViewListReqParamsImpl } from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

/** A unit as the home gateway lists it; the generation and the air gateway's name come from the unit list. */
export interface GatewayAirUnit {
  id: number | string;
  /** "iracc", or "ovd8" for an Orvane unit. */
  type: string;
  name: string;
  onoff: boolean;
  windSpeed: number | string;
  mode: number | string;
  settingTemperature: number | string;
  environmentTemperature: number | string;
  versionType?: string;
  airSystemName?: string;
}

const home = () => ({ homeUid: AppGlobals.UUID });
const integer = (value: number | string) => parseInt(String(value), 10);

/** What both generations keep of a unit's state. */
const stateOf = (unit: GatewayAirUnit) => ({
  onOff: unit.onoff,
  windSpeed: integer(unit.windSpeed),
  mode: integer(unit.mode),
  settingTemperature: integer(unit.settingTemperature),
  environmentTemperature: integer(unit.environmentTemperature),
});

const isNewAir = (systemType: string) => systemType === AppGlobals.SYSTEM_NEW_AIR;

/** Conditioning and Orvane units share one list on the gateway; fresh air has its own. */
const isSameList = (one: string, other: string) => isNewAir(one) === isNewAir(other);

/** Sends one request after another. Goes on if one is refused, but stops if the server doesn't answer. */
async function inTurn<Item>(items: Item[], request: (item: Item) => Promise<CloudReply>): Promise<void> {
  for (const item of items) {
    const reply = await request(item);
    if (reply.error && reply.failure) return;
  }
}

const createGateway = (systemType: string, name: string, ip: string, port: string) =>
  HomeApiV5Table.airSystemCreate(home(), { index: -1, systemType, name: String(name), port: String(port), gatewayIp: ip });

/**
 * The air-conditioning systems behind the home gateway, in two generations: "system1" is one list of
 * gateways (`index` -1) and units, "system2" any number of gateways by name, each with its units.
 */
export const AirSystemService = {
  MESH_AIR_SYSTEM2_CONTROL_TYPE_ON_OFF: 0,
  MESH_AIR_SYSTEM2_CONTROL_TYPE_WIND_SPEED: 1,
  MESH_AIR_SYSTEM2_CONTROL_TYPE_MODE: 2,
  MESH_AIR_SYSTEM2_CONTROL_TYPE_SETTING_TEMPERATURE: 3,

  getAllDevices() {
    return HomeApiV5Table.airSystemList(home());
  },

  getAllSystem2() {
    return HomeApiV5Table.airSystem2List(home());
  },

  getAllDevicesNew() {
    return HomeApiV5Table.airSystem2DeviceViewList(home());
  },

  getBindList(query: AirSystem2DevicePanelViewListReqParamsImpl) {
    return HomeApiV5Table.airSystem2DevicePaneViewlList(home(), query);
  },

  setBindList(binding: AirSystem2DevicePanelBindReqImpl) {
    return HomeApiV5Table.airSystem2DevicePanelPut(binding);
  },

  /** Registers an IRACC gateway in the generation that the home gateway serves. */
  addAir(name: string, ip: string, port: string) {
    return hasManyIraccSystems()
      ? HomeApiV5Table.airSystem2Create(home(), { ip, port, name, systemType: AppGlobals.SYSTEM_IRACC })
      : createGateway(AppGlobals.SYSTEM_AIR, name, ip, port);
  },

  /** Fresh air has no second generation. */
  addNewAir(name: string, ip: string, port: string) {
    return createGateway(AppGlobals.SYSTEM_NEW_AIR, name, ip, port);
  },

  /** The name is the key of a second-generation gateway, so only its address can change. */
  updateAir(uid: string, name: string, ip: string, port: string, versionType: string) {
    return versionType === AirSystemConsts.IRACC_SYSTEM1
      ? HomeApiV5Table.airSystemUpdate({ uid }, { gatewayIp: ip, port: String(port), name: String(name) })
      : HomeApiV5Table.airSystem2Update({ ...home(), name }, { ip, port });
  },

  addOrvaneGateway(name: string, ip: string, port: string) {
    return createGateway(AppGlobals.SYSTEM_ORVANE, name, ip, port);
  },

  updateOrvaneGateway(uid: string, name: string, ip: string, port: string) {
    return HomeApiV5Table.airSystemUpdate({ uid }, { name: String(name), gatewayIp: ip, port: String(port) });
  },

  /** A switch that already has a record is renamed instead. */
  async addOrvane(index: number, name: string, roomId: number) {
    const created = await HomeApiV5Table.airSystemCreate(home(), { index, systemType: AppGlobals.SYSTEM_ORVANE, name: String(name) });
    return created.error ? AirSystemService.updateDeviceNameById(index, AppGlobals.SYSTEM_ORVANE, name, roomId) : created;
  },

  /** `id` is the record's uid in the first generation and the unit's index in the second. */
  controlSystem(
    id: string | number, controlNumber: number, onOff: boolean, windSpeed: number, mode: number, settingTemperature: number,
    versionType: string, airSystemName: string, controlText: string,
  ) {
    const state = { onOff, windSpeed, mode, settingTemperature };
    return versionType === AirSystemConsts.IRACC_SYSTEM1
      ? HomeApiV5Table.airSystemControl({ uid: id }, { ...state, type: controlNumber })
      : HomeApiV5Table.airSystem2DeviceControl({ ...home(), name: airSystemName, index: id }, { ...state, type: controlText });
  },

  /** `id` as in `controlSystem`. */
  updateDeviceNameByUid(id: string | number, name: string, roomId: number | string, versionType: string, airSystemName = '') {
    const changes = { groupId: integer(roomId), name: String(name) };
    return versionType === AirSystemConsts.IRACC_SYSTEM1
      ? HomeApiV5Table.airSystemUpdate({ uid: id }, changes)
      : HomeApiV5Table.airSystem2DeviceUpdate({ ...home(), name: airSystemName, index: id }, changes);
  },

  async updateDeviceNameById(index: number, systemType: string, name: string, roomId: number | string, versionType?: string, airSystemName?: string) {
    if (versionType === AirSystemConsts.IRACC_SYSTEM2) return AirSystemService.updateDeviceNameByUid(index, name, roomId, AirSystemConsts.IRACC_SYSTEM2, airSystemName);
    const record = await HomeApiV5Table.airSystemGetByParam({ ...home(), index, systemType });
    return record.error ? record : AirSystemService.updateDeviceNameByUid(record.uid, name, roomId, AirSystemConsts.IRACC_SYSTEM1);
  },

  async deleteDeviceById(index: number, systemType: string) {
    const record = await HomeApiV5Table.airSystemGetByParam({ ...home(), index, systemType });
    return record.error ? record : HomeApiV5Table.airSystemDelete({ uid: record.uid });
  },

  /** Deletes the system's gateway records too. */
  async deleteSystemDevices(systemType: string): Promise<void> {
    const list = await HomeApiV5Table.airSystemList(home(), { systemType });
    if (!list.error) await AirSystemService.deleteDevices(list.airSystems, 0);
  },

  /** Deletes the units of a second-generation gateway that has no record itself. Otherwise the server deletes them with it. */
  async deleteUnitsBehind(name: string): Promise<void> {
    const where = home();
    const { airSystemDevices = [] } = await AirSystemService.getAllDevicesNew();
    await inTurn(airSystemDevices.filter(({ airSystemName }) => airSystemName === name), ({ index }) => HomeApiV5Table.airSystem2DeviceDelete({ ...where, name, index }));
  },

  deleteDevices(records: Pick<AirSystemRecord, 'uid'>[], start: number): Promise<void> {
    return inTurn(records.slice(start), ({ uid }) => HomeApiV5Table.airSystemDelete({ uid }));
  },

  /** Registers first-generation units, each under the kind that it reports itself. */
  addDevices(units: GatewayAirUnit[], start: number, systemType: string): Promise<void> {
    const where = home();
    return inTurn(units.slice(start), unit => {
      const ownType = unit.type === 'iracc' ? AppGlobals.SYSTEM_AIR : AppGlobals.SYSTEM_ORVANE;
      return HomeApiV5Table.airSystemCreate(where, {
        index: integer(unit.id),
        systemType: isNewAir(systemType) ? AppGlobals.SYSTEM_NEW_AIR : ownType,
        name: String(unit.name),
        ...stateOf(unit),
      });
    });
  },

  /**
   * Brings the first-generation records of the cloud in line with the units that the home gateway reports. `readKept` resolves with
   * the numbers of other units that it still knows, such as one without power. If that fails, no record is deleted.
   */
  async syncDevices(units: GatewayAirUnit[], systemType: string, readKept: () => Promise<readonly number[] | undefined> = async () => []): Promise<void> {
    const homeUid = AppGlobals.UUID;
    const list = await AirSystemService.getAllDevices();
    if (list.error || AppGlobals.UUID !== homeUid) return;
    const reported = units.filter(({ versionType }) => versionType === AirSystemConsts.IRACC_SYSTEM1);
    const isFor = (record: AirSystemRecord, unit: GatewayAirUnit) => String(record.index) === String(unit.id);
    const stale = list.airSystems.filter(record =>
      record.index !== -1 && isSameList(record.systemType, systemType) && !reported.some(unit => isFor(record, unit)));
    const missing = reported.filter(unit =>
      !list.airSystems.some(record => isFor(record, unit) && isSameList(record.systemType, systemType)));
    const deleteStale = async () => {
      const kept = stale.length ? await readKept() : undefined;
      if (kept && AppGlobals.UUID === homeUid) await AirSystemService.deleteDevices(stale.filter(({ index }) => !kept.includes(Number(index))), 0);
    };
    await Promise.all([deleteStale(), AirSystemService.addDevices(missing, 0, systemType)]);
  },

  /** Sends every second-generation unit; the server ignores those that it already has. */
  syncDevicesNew(units: GatewayAirUnit[], start: number): Promise<void> {
    const where = home();
    const own = units.slice(start).filter(({ versionType }) => versionType === AirSystemConsts.IRACC_SYSTEM2);
    return inTurn(own, unit => HomeApiV5Table.airSystem2DeviceCreate({ ...where, name: unit.airSystemName ?? '' }, {
      deviceType: AppGlobals.SYSTEM_IRACC,
      groupId: -1,
      index: integer(unit.id),
      name: unit.name,
      ...stateOf(unit),
    }));
  },
};
