import { KorrantUtil } from '../../commands/KorrantUtil';
import { SensorUtil } from '../../commands/SensorUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { MeshUtil } from '../../home/MeshUtil';
import { bridge, joinMesh, LAMP, LAMP_BYTES, LAMP_VIRTUAL, unit } from './fakeMesh';

const ASLEEP = '99:99:99:99:99:01';
const ASLEEP_BYTES = [0x01, 0x99, 0x99, 0x99, 0x99, 0x99];

/** Address in each frame, for a lamp and for a device that the mesh hasn't reported. */
test.each<[way: string, send: (btAddr: string) => void, sent: number[][], whileScenesAreStored: number[][]]>([
  ['control commands use the virtual address while scenes are being stored', btAddr => MeshUtil.onOff(btAddr, 0, true), [LAMP_BYTES, ASLEEP_BYTES], [LAMP_VIRTUAL]],
  ['device settings always use the Bluetooth address', btAddr => SensorUtil.getSensorSettingNew(btAddr, 0, 0), [LAMP_BYTES, ASLEEP_BYTES], [LAMP_BYTES, ASLEEP_BYTES]],
  ['scene modes of partner lamps always use the virtual address', btAddr => KorrantUtil.setSceneMode(false, btAddr, 0, 1), [LAMP_VIRTUAL], [LAMP_VIRTUAL]],
])('%s', (_, send, sent, whileScenesAreStored) => {
  joinMesh([unit({})]);
  const addresses = [true, false].map(isByBluetoothAddress => {
    AppGlobals.IS_CONTROL_BTADDR = isByBluetoothAddress;
    [LAMP, ASLEEP, 'AABB'].forEach(send);
    return bridge.sent().map(([, address]) => address);
  });
  expect(addresses).toEqual([sent, whileScenesAreStored]);
});
