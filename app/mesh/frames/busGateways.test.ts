import { str2Bytes } from '../BleUtil/addresses';
import {
  BUS_MODULE_DIMMING, BUS_MODULE_RELAY, busControl, BusFrame, busLevel, busState, busStatus, busStatusRequest, changeOne, switchedValue,
} from './busGateways';

const hex = (text: string) => str2Bytes(text.replaceAll(' ', ''))!;
const relayStatus = (id: number, ...values: number[]) => BusFrame.make(busStatus.make({ id, type: BUS_MODULE_RELAY, values }));

test.each([
  ['a status request', busStatusRequest.make({ id: 1 }), 'FE 55 04 01 AD FD'],
  ['relay 3 on', busControl.make({ id: 1, moduleId: 2, values: changeOne(BUS_MODULE_RELAY, 2, switchedValue(BUS_MODULE_RELAY, true)) }), 'FE 55 0D 01 AF 02 FF FF 01 FF FF FF FF FF 0A'],
  ['relay 3 off', busControl.make({ id: 1, moduleId: 2, values: changeOne(BUS_MODULE_RELAY, 2, switchedValue(BUS_MODULE_RELAY, false)) }), 'FE 55 0D 01 AF 02 FF FF 00 FF FF FF FF FF 0B'],
  ['dimmer 2 at 40 %', busControl.make({ id: 1, moduleId: 3, values: changeOne(BUS_MODULE_DIMMING, 1, busLevel(40)) }), 'FE 55 09 01 AF 03 FF 64 FF FF 6A'],
])('a bus frame is written and read: %s', (_, payload, bytes) => {
  expect(BusFrame.make(payload)).toEqual(hex(bytes));
  expect(BusFrame.read(hex(bytes))).toEqual([payload]);
});

test('every complete bus status is found in received data, even if it contains the start byte', () => {
  const dark = Array<number>(8).fill(0);
  const sixteen = relayStatus(16, ...dark);
  expect(sixteen.at(-1)).toBe(0xfe);
  const read = (...data: number[][]) => BusFrame.read(data.flat()).map(payload => busStatus.read(payload)?.id);
  expect(read([1, 2], sixteen, relayStatus(0xfe, ...dark), relayStatus(3, ...dark))).toEqual([16, 0xfe, 3]);
  // Truncated, wrong length, or not a frame at all.
  const wrong = relayStatus(4, ...dark).with(2, 0x14);
  expect(read(relayStatus(2, ...dark).slice(0, -3), relayStatus(3, ...dark), wrong)).toEqual([3]);
  expect(read([0xfe, 0x55], [], [0xfe, 0x55, 0])).toEqual([]);
});

test('bus levels are rounded down, and a relay is on only at value 1', () => {
  expect([0, 1, 33, 40, 99, 100].map(busLevel)).toEqual([0, 2, 82, 100, 247, 250]);
  expect([0, 82, 125, 249, 255].map(value => busState(BUS_MODULE_DIMMING, value).level)).toEqual([0, 32, 50, 99, 102]);
  expect([0, 1, 2].map(value => busState(BUS_MODULE_RELAY, value))).toEqual([{ onOff: false, level: 0 }, { onOff: true, level: 100 }, { onOff: false, level: 0 }]);
});
