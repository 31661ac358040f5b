import { cloudReply, readReply } from './replies';
import { readPayload } from '../mesh/QxBleApi/payloads';

const lamp = (fields: object) => ({ btAddrStr: 'A', unitInfoList: [], ...fields });
const groupsOf = (data: unknown) => {
  const [device] = readPayload('allDevices', data)!.payload as { unitInfoList: { groupList: number[] }[] }[];
  return device.unitInfoList.map(({ groupList }) => groupList);
};

test('what is wrong costs only itself: the other lamps, units and rooms stay', () => {
  const read = readPayload('allDevices', [null, {}, lamp({ vAddr: [1, 'x', 3, 4], newer: { field: 1 } })])!.payload;
  expect(read).toMatchObject([{ btAddrStr: 'A', vAddr: [], vendorList: [], newer: { field: 1 } }]);
  // The second unit keeps its index.
  expect(groupsOf(JSON.stringify([lamp({ unitInfoList: [null, { groupList: [3, null, '5'] }] })]))).toEqual([[], [3, 5]]);
});

test.each<[string, object, object]>([
  ['numbers and their digits stand for each other', { groups: [{ groupId: '7', name: 12 }] }, { groups: [{ groupId: 7, name: '12' }] }],
  ['a record that nothing names is none', { devices: [{ name: 'Lamp' }, { bdAddr: 'A' }] }, { devices: [{ bdAddr: 'A', name: '' }] }],
  ['what is no list was not read, and is not empty', { scenes: { sceneId: 1 } }, { scenes: undefined }],
  ['a refusal stays one', { error: { code: 5 } }, { error: '{"code":5}' }],
])('%s', (_, sent, read) => {
  expect(readReply(JSON.stringify(sent), cloudReply)).toMatchObject(read);
});
