import { ConfigStore, writeJson } from '../../../core/ConfigStore';
import { byte2HexStr } from '../../../mesh/BleUtil/addresses';
import { BUS_MODULE_RELAY, BusFrame, busStatus } from '../../../mesh/frames/busGateways';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { recordingNavigator } from '../../screen.fixture';
import { Devices } from './Devices';

test('renaming a bus channel keeps the state of all channels', () => {
  const bridge = RecordingBridge.install();
  const channel = (deviceId: number) => ({
    systemName: 'Garage', gatewayId: '1', moduleId: '2', name: `Light${deviceId + 1}`, deviceId, isOnOff: true, isLevel: false, groups: [0], isLoad: false, apperanceType: BUS_MODULE_RELAY, sort: deviceId,
  });
  writeJson('busSystem', {
    system: [{ name: 'Garage', gatewayName: 'Cabinet', gatewayIp: '10.0.0.1', gatewayId: '1', modules: [{ name: '', moduleId: '2', type: 0 }] }],
    rooms: [{ roomId: 0, name: 'All devices', sort: 90 }], devices: [0, 1].map(channel),
  });
  const page = new Devices({}, recordingNavigator());
  page.mount();
  bridge.report('onSocketSuccess', '10.0.0.1');
  bridge.report('onSocket', byte2HexStr(BusFrame.make(busStatus.make({ id: 2, type: BUS_MODULE_RELAY, values: [1, 1, 0, 0, 0, 0, 0, 0] })))!);
  const shown = () => page.state.channels.map(({ name, onOff, isLine }) => [name, onOff, isLine]);
  expect(shown()).toEqual([['Light1', true, true], ['Light2', true, true]]);

  page.openMenu(page.state.channels[0]);
  page.edit({ name: 'Bench', roomId: 0, newRoom: '' });
  const after = shown();
  page.unmount();
  ConfigStore.putValue('busSystem', '0');
  expect(after).toEqual([['Bench', true, true], ['Light2', true, true]]);
});
