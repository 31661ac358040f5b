import type { AdvancedSceneAction } from '../../app/core/types/gateway';
import { list, success, type Services } from './services';

interface AirUnit {
  id: number;
  name: string;
  type: 'iracc' | 'ovd8';
  onoff: boolean;
  mode: number;
  windSpeed: number;
  settingTemperature: number;
  environmentTemperature: number;
}

/** An air unit as the cloud knows it. `airSystemName` is the name of its gateway, only in the second generation. */
export interface CloudAirUnit {
  index: number;
  systemType: string;
  airSystemName?: string;
}

/** Which units of the second generation a panel drives. */
export interface Binding2 {
  mac?: string;
  iraccs?: { name: string; id: number[] }[];
}

interface Gateway2 {
  name: string;
  ip: string;
  port: string;
}

/** The wind speeds of the two kinds are numbered differently. */
const unit = (id: number, name: string, type: AirUnit['type'] = 'iracc'): AirUnit => ({
  id, name, type, onoff: false, mode: 2, windSpeed: type === 'ovd8' ? 3 : 2, settingTemperature: 24, environmentTemperature: 26,
});

function controlled(units: AirUnit[], { id, action, value, type = 'iracc' }: Record<string, unknown>): object {
  const target = units.find(one => one.id === Number(id) && one.type === type);
  const number = Number(value);
  if (!target) return { success: false };
  switch (action) {
    case 'onoff':
      target.onoff = number !== 0;
      return success;
    case 'mode':
      // Choosing a mode switches the unit on.
      Object.assign(target, { mode: number, onoff: true });
      return success;
    case 'windSpeed':
      target.windSpeed = number;
      return success;
    case 'temperature':
      target.settingTemperature = number;
      return success;
    default:
      return { success: false };
  }
}

/** Delay before a new gateway reports its units. */
const REPORT_MS = 2000;

/** Air-conditioning, floor heating and fresh air of other makers, which the home gateway reaches. */
export class GatewayAirSystems {
  /** The first generation has one gateway of each kind. */
  addresses = { iracc: { ip: '192.168.1.30', port: '502' }, ovd8: { ip: '', port: '' } };
  units = [unit(1, 'Living room'), unit(2, 'Bedroom'), unit(1, 'Panel 1', 'ovd8')];
  iraccDevices = [{ id: 1, name: 'Living room', roomId: 1 }, { id: 2, name: 'Bedroom', roomId: 2 }];
  bind: unknown[] = [];
  private panels = [{ id: 1, name: 'Panel 1', roomId: 1 }];
  get ovd8Devices() {
    return this.panels;
  }
  /** A panel is added by naming it. */
  set ovd8Devices(panels) {
    this.panels = panels;
    const [known, others] = [true, false].map(isPanel => this.units.filter(({ type }) => (type === 'ovd8') === isPanel));
    this.units = [...others, ...panels.map(({ id, name }) => known.find(panel => panel.id === id) ?? unit(id, name, 'ovd8'))];
  }

  /** The second generation has any number of named gateways, each with its own units. */
  gateways2: Gateway2[] = [{ name: 'Hall', ip: '192.168.1.31', port: '502' }];
  units2: Record<string, AirUnit[] | undefined> = { Hall: [unit(1, 'Hall'), unit(2, 'Study')] };
  names2 = [{ name: 'Hall', subDevices: [{ id: 1, name: 'Hall', roomId: 1 }, { id: 2, name: 'Study', roomId: 2 }] }];
  private bound: Binding2[] = [];
  get bind2(): Binding2[] {
    return this.bound;
  }
  set bind2(bindings) {
    this.bound = bindings;
    this.tellCloud(bindings);
  }
  tellCloud: (bindings: readonly Binding2[]) => void = () => {};
  /** Called when the state of a unit has changed, to report it to the mesh and to the cloud. */
  tell = () => {};
  tellCloudOfUnits = () => {};

  readonly services: Services = {
    '9090 GET /3rd/airCondition/queryStatus': () => ({ devices: this.units }),
    '9090 POST /3rd/airCondition/control': body => this.control(this.units, body),
    '9090 GET /3rd/iracc/query': () => ({ devices: this.units.filter(({ type }) => type === 'iracc') }),
    '9090 POST /3rd/iracc/control': body => this.control(this.units, body),
    ...list<GatewayAirSystems, 'iraccDevices'>(this, '9090 /3rd/airCondition/iraccDevices', 'iraccDevices', 'devices'),
    ...list<GatewayAirSystems, 'ovd8Devices'>(this, '9090 /3rd/airCondition/ovd8Devices', 'ovd8Devices', 'devices'),
    ...list<GatewayAirSystems, 'bind'>(this, '9090 /3rd/airCondition/bind', 'bind', 'bind'),
    '9090 GET /3rd/airCondition/getIPIracc': () => this.addressOf('iracc'),
    '9090 GET /3rd/airCondition/getIPOvd8': () => this.addressOf('ovd8'),
    '9090 POST /3rd/airCondition/setIP': ({ ip, port, type }) => {
      if (type !== 'iracc' && type !== 'ovd8') return { success: false };
      this.addresses[type] = { ip: String(ip), port: String(port) };
      return success;
    },

    '9090 GET /3rd/airCondition/IraccsIP': () => ({ success: true, devices: this.gateways2.map(gateway => ({ ...gateway, conn: gateway.ip !== '' })) }),
    '9090 POST /3rd/airCondition/IraccsIP': ({ devices }) => {
      this.gateways2 = (devices ?? []) as Gateway2[];
      for (const { name } of this.gateways2) setTimeout(() => (this.units2[name] ??= [unit(1, ''), unit(2, '')]), REPORT_MS).unref();
      return success;
    },
    '9090 GET /3rd/airCondition/queryIraccsStatus': () => ({
      devices: this.gateways2.map(({ name }) => ({
        name,
        iraccDeviceStatus: this.units2[name]?.map(({ type: _, ...status }) => ({ ...status, Alive: true, bind: this.isBound(name, status.id) })),
      })),
    }),
    '9090 POST /3rd/airCondition/IraccsControl': body => this.control(this.units2[String(body.name)] ?? [], body),
    ...list<GatewayAirSystems, 'names2'>(this, '9090 /3rd/airCondition/IraccsDevices', 'names2', 'devices'),
    ...list<GatewayAirSystems, 'bind2'>(this, '9090 /3rd/airCondition/IraccsBind', 'bind2', 'bind'),
  };

  /** Executes a command from the cloud, which has other names for the kinds and values. */
  drive(unit: CloudAirUnit, name: string, value: number): object | undefined {
    const known = this.known(unit);
    if (!known) return undefined;
    const { id, type } = known;
    this.control([known], { id, type, action: { onOff: 'onoff', settingTemperature: 'temperature' }[name] ?? name, value });
    return this.stateOf(unit);
  }

  /** Carries out an action of a timer or a dynamic scene. A unit that is switched off keeps its other values. */
  follow({ type, target, action, parameter: [isOn, mode, settingTemperature, windSpeed] }: AdvancedSceneAction): void {
    const unit = this.known({ index: Number(target), systemType: type === 'ovd8' ? 'orvane' : 'air', ...(action === 'iraccs' && { airSystemName: type }) });
    if (!unit) return;
    Object.assign(unit, isOn ? { onoff: true, mode, settingTemperature, windSpeed } : { onoff: false });
    this.tell();
    this.tellCloudOfUnits();
  }

  stateOf(unit: CloudAirUnit): object | undefined {
    const known = this.known(unit);
    if (!known) return undefined;
    const { onoff: onOff, mode, windSpeed, settingTemperature, environmentTemperature } = known;
    return { onOff, mode, windSpeed, settingTemperature, environmentTemperature };
  }

  private known({ index, systemType, airSystemName }: CloudAirUnit): AirUnit | undefined {
    const type = systemType === 'orvane' ? 'ovd8' : 'iracc';
    return (airSystemName === undefined ? this.units : this.units2[airSystemName])?.find(one => one.id === index && one.type === type);
  }

  private control(units: AirUnit[], asked: Record<string, unknown>): object {
    const answer = controlled(units, asked);
    if (answer === success) {
      this.tell();
      this.tellCloudOfUnits();
    }
    return answer;
  }

  private addressOf(type: 'iracc' | 'ovd8'): object {
    return { success: true, ...this.addresses[type], status: this.addresses[type].ip !== '' };
  }

  private isBound(gateway: string, id: number): boolean {
    return this.bind2.some(({ iraccs = [] }) => iraccs.some(entry => entry.name === gateway && entry.id.includes(id)));
  }
}
