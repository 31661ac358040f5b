import { events } from '../../app/core/events';
import { MeshUtil } from '../../app/home/MeshUtil';
import { ask, write } from '../../app/mesh/control/ask';
import { controlAddress } from '../../app/mesh/control/addressing';
import { VENDOR_OP_BLE_MODULE } from '../../app/mesh/frames/operations';
import { learning, readLearned, serialEvents, serialLine } from '../../app/mesh/frames/serialModules';
import { QxBleApi, replaceBridge } from '../../app/mesh/QxBleApi';
import { homes } from '../data/homes';
import { join, phoneBridge } from './inProcess';
import { toggleKey } from './keys';
import { hearLine } from './kinds/serialModule';
import { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

const world = new MeshWorld(homes, { paceMs: 1 });
let phone: Phone;
const device = (name: string) => [...world.meshes.get('1004')!.devices.values()].find(({ state }) => state.name === name)!;
const module485 = device('Serial line');
const tell = (data: number[]) => QxBleApi.vendorSend(controlAddress(module485.btAddr), 0, VENDOR_OP_BLE_MODULE, data);

const replies: number[][] = [];
const answers = () => new Promise<number[][]>(resolve => setTimeout(() => resolve(replies.splice(0)), 5));

beforeAll(async () => {
  replaceBridge(phoneBridge(world, taken => { phone = taken; }));
  QxBleApi.on('onVendorDataReceived', reply => MeshUtil.onVendorDataReceived(reply));
  events.on('ble_module_485', reply => void replies.push(reply.data));
  await join('1004', '8642');
});

afterAll(() => phone.switchOff());

test('the serial line settings are written in the format of the module, and read back', async () => {
  expect(serialLine.set({ baudRate: 9600, dataBits: 2, parity: 1, stopBits: 1 })).toEqual([7, 0xc0, 3, 2, 1, 1]);
  expect(serialLine.set({ baudRate: 115200, dataBits: 2, parity: 1, stopBits: 1 }).slice(1, 3)).toEqual([0, 0x2d]);
  expect(await write(module485.btAddr, serialLine, { baudRate: 19200, dataBits: 1, parity: 2, stopBits: 2 })).toBe(true);
  expect(await ask(module485.btAddr, serialLine)).toEqual({ baudRate: 19200, dataBits: 1, parity: 2, stopBits: 2 });
});

test('a learned serial frame triggers its key, and the table of events is read in packets', async () => {
  await answers();
  tell(learning.make({ isOn: 1 }));
  hearLine(module485, [1, 3, 0xaa]);
  const [heard] = (await answers()).map(readLearned);
  expect(heard).toEqual([1, 3, 0xaa]);
  expect([[2, 0, 0x7f], [2, 0, 1, 2]].map(readLearned)).toEqual([undefined, [1, 2]]);

  const known = [{ button: 0, heard: [1, 3, 0xaa] }, ...[1, 2, 3, 4, 5].map(button => ({ button, heard: [9, button, 9, 9, 9, 9] }))];
  for (const event of known) tell(serialEvents.set.make(event));
  expect((await answers()).map(serialEvents.verdict)).toEqual(known.map(() => true));
  tell(serialEvents.get());
  const packets = (await answers()).map(data => serialEvents.readPacket(data)!);
  expect(packets.map(({ number, isLast }) => [number, isLast])).toEqual([[0, false], [1, true]]);
  expect(serialEvents.readTable(packets.flatMap(({ slice }) => slice))).toEqual(known);
  // Zeros pad the first packet, and the last entry is truncated.
  expect(serialEvents.readTable([3, 0, 1, 3, 0, 0, 5, 1, 9])).toEqual([{ button: 0, heard: [1, 3] }, { button: 1, heard: [9], isCut: true }]);
  // Newer firmware may append bytes to the result.
  expect([[5, 0, 7], [5, 3, 7], [5, 254, 0x80]].map(serialEvents.verdict)).toEqual([true, false, undefined]);

  const lamp = device('Ambient desk');
  lamp.units[0].turn(false);
  module485.state.buttons[0] = toggleKey(0, { btAddr: lamp.btAddr, unit: 0 });
  hearLine(module485, [1, 3, 0xaa]);
  expect(lamp.units[0].isOn).toBe(true);
});
