import { cloudReply, readReply } from './replies';
import { readPayload } from '../mesh/QxBleApi/payloads';

const lamp = (fields: object) => ({ btAddrStr: 'A', unitInfoList: [], ...fields });
const groupsOf = (data: unknown) => {
  const [device] = readPayload('allDevices', data)!.payload as { unitInfoList: { groupList: number[] }[] }[];
  return device.unitInfoList.map(({ groupList }) => groupList);
};

test('invalid parts of a device list are dropped without affecting other lamps, units and rooms', () => {
  const read = readPayload('allDevices', [null, {}, lamp({ vAddr: [1, 'x', 3, 4], newer: { field: 1 } })])!.payload;
  expect(read).toMatchObject([{ btAddrStr: 'A', vAddr: [], vendorList: [], newer: { field: 1 } }]);
  // The second unit keeps its index.
  expect(groupsOf(JSON.stringify([lamp({ unitInfoList: [null, { groupList: [3, null, '5'] }] })]))).toEqual([[], [3, 5]]);
});

test.each<[string, object, object]>([
  ['numbers sent as texts are read as numbers, and the reverse', { groups: [{ groupId: '7', name: 12 }] }, { groups: [{ groupId: 7, name: '12' }] }],
  ['a record without an id is dropped', { devices: [{ name: 'Lamp' }, { bdAddr: 'A' }] }, { devices: [{ bdAddr: 'A', name: '' }] }],
  ['a value that isn\'t a list counts as missing, not as empty', { scenes: { sceneId: 1 } }, { scenes: undefined }],
  ['the code of a colour loop is negative again', { items: [{ transitionTime: 4294967110 }, { transitionTime: 3000 }, {}] }, { items: [{ transitionTime: -186 }, { transitionTime: 3000 }, {}] }],
  ['an error in another form is still an error', { error: { code: 5 } }, { error: '{"code":5}' }],
])('%s', (_, sent, read) => {
  expect(readReply(JSON.stringify(sent), cloudReply)).toMatchObject(read);
});
