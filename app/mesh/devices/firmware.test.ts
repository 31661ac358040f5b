import { initDevicesFunction } from '../../cloud/HttpUtil/catalogue';
import { AppGlobals } from '../../core/AppGlobals';
import { unit } from '../control/fakeMesh';
import { ControlUtil } from '../transport/gatewayFirmware';
import { DeviceFunctionTable } from './DeviceFunctionTable';
import { ProfileVerUtil } from './ProfileVerUtil';

const ALL = ['oneCmdMultiDevices', 'sceneAddWithParameters', 'syncControl', 'sensorSetting'];

async function loadTable(reply: object): Promise<void> {
  globalThis.fetch = jest.fn(async () => ({ status: 200, text: async () => JSON.stringify(reply), headers: { get: () => null } })) as never;
  await initDevicesFunction();
}

const row = (appid: number, feature: string, start: string, end: string) => {
  const [startVersionMajor, startVersionMinor] = start.split('.').map(Number);
  const [endVersionMajor, endVersionMinor] = end.split('.').map(Number);
  return { appid, function: feature, startVersionMajor, startVersionMinor, endVersionMajor, endVersionMinor };
};

test('all features count as supported until the feature table is loaded', () => {
  expect(DeviceFunctionTable.getDeviceFunction(7, 1, 0)).toEqual(ALL);
});

test('firmware supports a feature within the versions of its row', async () => {
  await loadTable({ deviceFunctionS: [row(7, 'syncControl', '1.5', '3.2'), row(8, 'oneCmdMultiDevices', '1.5', '1.9')] });
  await loadTable({ error: 'busy', deviceFunctionS: [] });
  const supports = (appId: number, feature: string, version: string) => DeviceFunctionTable.getDeviceFunction(appId, ...(version.split('.') as [string, string])).includes(feature);
  expect(['2.0', '3.9', '1.4', '1.7', '4.0'].map(version => supports(7, 'syncControl', version))).toEqual([true, true, false, false, false]);
  expect(supports(8, 'oneCmdMultiDevices', '1.5')).toBe(true);
  expect(DeviceFunctionTable.getDeviceFunction(7, 1, 4)).toEqual(['oneCmdMultiDevices', 'sceneAddWithParameters', 'sensorSetting']);
  expect(DeviceFunctionTable.getDeviceFunctions('AA:00:00:00:00:09')).toEqual([]);
});

test('the gateway\'s firmware is that of its record in the home', () => {
  const takesOneCommand = () => ControlUtil.gateWayDeviceFunction();
  expect(takesOneCommand()).toBe(true);
  const home = { devices: [{ bdAddr: 'A', version: '8 1.4' }, { bdAddr: 'B', version: '' }, { bdAddr: 'D', version: '8 1.5' }] };
  ControlUtil.getGatewayVersion(home, 'D');
  expect(takesOneCommand()).toBe(true);
  ControlUtil.getGatewayVersion(home, 'A');
  expect([ControlUtil.GATE_WAY_VERSION_BTADDR, takesOneCommand()]).toEqual(['8 1.4', false]);
  ControlUtil.getGatewayVersion(home, 'C');
  expect(ControlUtil.GATE_WAY_VERSION_BTADDR).toBe('8 1.4');
  ControlUtil.getGatewayVersion(home, 'B');
  expect(takesOneCommand()).toBe(false);
});

test('a button uses the new dimming steps only if the profile of every target supports them', () => {
  AppGlobals.ALL_DEVICES_UNITS = [
    unit({ controlId: 'A', profileVer: 25, group: [160] }),
    unit({ controlId: 'B', profileVer: 30, group: [160, 161] }),
    unit({ controlId: 'C', profileVer: 26, group: [161] }),
  ];
  expect([ProfileVerUtil.getProfileVer('B'), ProfileVerUtil.getProfileVer('Z')]).toEqual([30, 0]);
  expect([ProfileVerUtil.getGroupProfileVer('160'), ProfileVerUtil.getGroupMinProfileVer(160)]).toEqual([30, 25]);
  expect([ProfileVerUtil.getGroupProfileVer(162), ProfileVerUtil.getGroupMinProfileVer(162)]).toEqual([0, 500]);
  const isNew = (...ids: (string | number)[]) => ProfileVerUtil.isSwitchBtnLevelNew(ids.map(controlId => ({ controlId, index: 0, isGroup: typeof controlId === 'number' })));
  expect([isNew(), isNew('C', 161, 162), isNew('A'), isNew('C', 160), isNew('Z')]).toEqual([true, true, false, false, false]);
});
