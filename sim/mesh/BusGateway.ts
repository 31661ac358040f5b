import { byte2HexStr } from '../../app/mesh/BleUtil/addresses';
import {
  BUS_MODULE_DIMMING, BUS_MODULE_RELAY, BUS_VALUE_KEEP, busControl, BusFrame, busStatus, busStatusRequest,
} from '../../app/mesh/frames/busGateways';
import type { Phone } from './Phone';

interface BusModule {
  id: number;
  type: number;
  values: number[];
}

export interface BusState {
  /** Address on the phones' network. */
  address: string;
  id: number;
  modules: BusModule[];
}

const darkModule = (id: number, type: number, channels: number): BusModule => ({ id, type, values: Array<number>(channels).fill(0) });

/** A new installation. The dimming module reports two channels that are not wired. */
export const newBusGateways = (): BusState[] => [
  { address: '192.168.1.70', id: 1, modules: [darkModule(1, BUS_MODULE_RELAY, 8), darkModule(2, BUS_MODULE_DIMMING, 6)] },
];

/** Gateway for wired relays and dimmers, which belong to no mesh. */
export class BusGateway {
  readonly listeners = new Set<(frame: number[]) => void>();

  constructor(readonly state: BusState) {}

  take(payload: number[]): void {
    const { id, modules } = this.state;
    if (busStatusRequest.read(payload)?.id === id) modules.forEach(module => this.tell(module));
    const order = busControl.read(payload);
    const module = order?.id === id ? modules.find(known => known.id === order.moduleId) : undefined;
    if (!order || !module) return;
    order.values.forEach((value, channel) => {
      if (value !== BUS_VALUE_KEEP) module.values[channel] = value;
    });
    this.tell(module);
  }

  private tell(module: BusModule): void {
    for (const listener of this.listeners) listener(BusFrame.make(busStatus.make(module)));
  }
}

/** One phone's connections to bus gateways. */
export class BusLinks {
  private readonly endings: (() => void)[] = [];

  constructor(private readonly phone: Phone) {}

  private readonly hear = (frame: number[]): void => this.phone.tell('onSocket', byte2HexStr(frame) ?? '');

  open(address: string): void {
    const { phone, hear } = this;
    this.endings.push(phone.after(phone.world.paceMs, () => {
      const gateway = phone.world.busGateways.find(({ state }) => state.address === address);
      gateway?.listeners.add(hear);
      this.endings.push(() => gateway?.listeners.delete(hear));
      phone.tell(gateway ? 'onSocketSuccess' : 'onSocketFail', address);
    }));
  }

  send(frame: readonly number[]): void {
    const connected = this.phone.world.busGateways.filter(({ listeners }) => listeners.has(this.hear));
    for (const payload of BusFrame.read(frame)) for (const gateway of connected) gateway.take(payload);
  }

  close(): void {
    for (const end of this.endings.splice(0)) end();
  }
}
