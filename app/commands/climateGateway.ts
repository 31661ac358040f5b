import { askGateway, tellGateway } from '../cloud/askGateway';
import { gatewayDocument, wholeList } from '../cloud/gatewayDocument';
import { ApiUrlConfig } from '../cloud/HttpUtil/ajax';
import { gateWayGet, gateWayPostJson } from '../cloud/HttpUtil/gateway';
import type { GatewayAirUnit } from '../cloud/services/AirSystemService';
import { AppGlobals } from '../core/AppGlobals';
import { list, maybe, number, record, text, type Shape } from '../core/shape';
import type { AirBinding, AirBinding2, AirGateway, AirUnitName } from '../core/types/gateway';

const { IRACC_POST_GET, IRACC_GET_AIR, IRACC_POST_BIND, IRACC_POST_CONTROL, IRACC_POST_NAME } = ApiUrlConfig;
const air = `:${AppGlobals.HOMEKIT_AIR_PORT}/3rd/airCondition`;
const freshAir = () => `http://${AppGlobals.HOMEKIT_IP}:${AppGlobals.HOMEKIT_AIR_PORT}/3rd/iracc`;

/** `value`: 0 switches off; a mode, which also switches on; a wind speed; whole degrees. */
interface AirCommand {
  id: number | string;
  action: 'onoff' | 'mode' | 'windSpeed' | 'temperature';
  value: number;
}

type AirStatus = Omit<GatewayAirUnit, 'type'>;

const state = {
  id: number, name: text, windSpeed: number, mode: number, settingTemperature: number, environmentTemperature: number,
  versionType: maybe(text), airSystemName: maybe(text),
};
const unit = record<GatewayAirUnit>({ ...state, type: text });
const status = record<AirStatus>(state);
const unitsBehind = record<{ name: string; iraccDeviceStatus?: (AirStatus & { bind: boolean; Alive: boolean })[] }>({
  name: text, iraccDeviceStatus: maybe(list(record(state))),
});
const binding = record<Extract<AirBinding, { type: 'ovd8' }> & { mac?: string }>({ type: text, index: number, mac: maybe(text), iraccIndex: list(number) }) as Shape<AirBinding>;
const binding2 = record<AirBinding2>({ type: text, mac: text, iraccs: list(record({ name: text, id: list(number) })) });
const unitName = record<AirUnitName>({ id: number, name: text, roomId: number });

async function listOf<Item>(item: Shape<Item>, portAndPath: string, member = 'devices'): Promise<Item[] | undefined> {
  const reply = await askGateway<Record<string, unknown>>(portAndPath);
  return reply && wholeList(item).read(reply[member]);
}

const document = <Item extends object>(item: Shape<Item>, portAndPath: string, member = 'devices') => gatewayDocument<Item[]>({
  read: () => listOf(item, portAndPath, member),
  // Not every gateway returns `success` here.
  write: async items => !!(await askGateway(portAndPath, { [member]: items })),
});

const reached = record<{ success: boolean; ip: string; port: string; status: boolean }>({ ip: text, port: text });

async function address(path: string): Promise<{ ip: string; port: string; status: boolean } | undefined> {
  const reply = reached.read(await askGateway(air + path));
  return reply?.success ? reply : undefined;
}

/** The air systems that the home gateway reaches. A list that can't be read is undefined; a command is true if it was accepted. */
export const climateGateway = {
  // first generation: one IRACC gateway and one Orvane gateway
  units: () => listOf(unit, `${air}/queryStatus`),
  control: (command: AirCommand & { type: string }) => tellGateway(`${air}/control`, command),
  names: document(unitName, `${air}/iraccDevices`),
  panels: document(unitName, `${air}/ovd8Devices`),
  bindings: document<AirBinding>(binding, `${air}/bind`, 'bind'),
  /** The numbers of all units in these lists, whether they report or not. Undefined if one of the lists can't be read. */
  async knownUnits(): Promise<number[] | undefined> {
    const [names, panels, bindings] = await Promise.all([climateGateway.names.read(), climateGateway.panels.read(), climateGateway.bindings.read()]);
    return names && panels && bindings && [...[...names, ...panels].map(({ id }) => id), ...bindings.flatMap(({ iraccIndex }) => iraccIndex)];
  },
  iraccAddress: () => address('/getIPIracc'),
  orvaneAddress: () => address('/getIPOvd8'),
  /** Empty texts clear it. */
  setAddress: (to: { ip: string; port: string; type: 'iracc' | 'ovd8' }) => tellGateway(`${air}/setIP`, to),
  addIracc: (ip: string, port: string) => askGateway(`${air}/iraccDevices`, { ip, port, type: 'iracc' }),

  // second generation: any number of IRACC gateways, known by name
  gateways2: gatewayDocument<AirGateway[]>({
    read: () => listOf(record<AirGateway>({ name: text, ip: text, port: text }), IRACC_POST_GET),
    kept: gateways => gateways.map(({ name, ip, port }) => ({ name, ip, port })),
    write: devices => tellGateway(IRACC_POST_GET, { devices }),
  }),
  /** Without `iraccDeviceStatus` a gateway has not reported its units yet. */
  units2: () => listOf(unitsBehind, `${IRACC_GET_AIR}?homeUid=${encodeURIComponent(AppGlobals.UUID)}`),
  control2: (command: AirCommand & { name: string }) => tellGateway(IRACC_POST_CONTROL, command),
  names2: document(record<{ name: string; subDevices: AirUnitName[] }>({ name: text, subDevices: list(unitName) }), IRACC_POST_NAME),
  bindings2: document<AirBinding2>(binding2, IRACC_POST_BIND, 'bind'),

  // fresh air: polled every second, so on the LAN only and not through the cloud
  async freshAir(): Promise<AirStatus[] | undefined> {
    const outcome = await gateWayGet(`${freshAir()}/query`);
    return outcome.ok ? wholeList(status).read(outcome.reply.devices) : undefined;
  },
  async controlFreshAir(command: AirCommand): Promise<boolean> {
    const outcome = await gateWayPostJson<{ success?: boolean }>(`${freshAir()}/control`, command);
    return outcome.ok && outcome.reply.success === true;
  },
};

/** The panel's address as bindings have it; some entries were written with colons. */
export const bindingMac = (btAddr: string): string => btAddr.replaceAll(':', '').toLowerCase();

/** Orvane panels have a number in place of an address. */
export const isBindingOf = (btAddr: string, entry: { type: string; mac?: string }): boolean => bindingMac(entry.mac ?? '') === bindingMac(btAddr);
