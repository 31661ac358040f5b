import { AppGlobals } from '../../core/AppGlobals';
import { readPayload } from './payloads';
import { QxBleApi } from './index';
import { RecordingBridge } from './recording';

const bridge = RecordingBridge.install();
const address = [6, 5, 4, 3, 2, 1];

afterEach(() => {
  AppGlobals.MESH_DEMO = 0;
});

test('the virtual experience sends no frame, and still leaves the mesh', () => {
  AppGlobals.MESH_DEMO = 1;
  QxBleApi.onoffSet(address, 0, true, 0, 0, 2);
  QxBleApi.vendorSendGroup(3, 5, [1]);
  QxBleApi.exitNet();
  expect(bridge.sent()).toEqual([['exitNet']]);
  expect(QxBleApi.sendPacket([1], 0, false, 'service', 'characteristic')).not.toBe(0);
});

test('nothing goes to an empty address, but empty lists pass', () => {
  QxBleApi.dynamicGet([], 0);
  QxBleApi.clearStoreDevice('');
  QxBleApi.setMultiGatewayMeshID([]);
  QxBleApi.setGroups(address, 0, []);
  expect(bridge.sent()).toEqual([['setMultiGatewayMeshID', []], ['setGroups', address, 0, []]]);
});

test('a failing listener does not keep the others from hearing', () => {
  const failure = jest.spyOn(console, 'error').mockImplementation(() => {});
  const heard: number[] = [];
  const offs = [
    QxBleApi.on('deviceNum', () => { throw new Error('broken'); }),
    QxBleApi.on('deviceNum', count => heard.push(count)),
  ];
  bridge.report('deviceNum', 12);
  offs.forEach(off => off());
  bridge.report('deviceNum', 13);
  expect(heard).toEqual([12]);
  expect(failure).toHaveBeenCalledTimes(1);
  failure.mockRestore();
});

test.each([
  ['pingNum', '7', { payload: 7 }],
  ['onMeshStatus', 1, { payload: 1 }],
  ['onGroupStatus', '{"status":0}', { payload: { status: 0 } }],
  ['onFingerPrintStatus', '0012', { payload: '0012' }],
  ['groupNameManagementGet', 'null', { payload: 'null' }],
  ['onServiceConnected', undefined, { payload: undefined }],
  ['onGroupStatus', '{"status":', undefined],
  ['deviceNum', undefined, undefined],
])('the native event %s with data %p is read as %p', (name, data, read) => {
  expect(readPayload(name, data)).toEqual(read);
});
