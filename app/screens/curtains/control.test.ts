import { bridge, joinMesh, LAMP as CURTAIN, unit } from '../../mesh/control/fakeMesh';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { driveCurtain, moveCurtain, stopCurtain } from './control';

const second = { isGroup: false, controlId: CURTAIN, index: 1 } as const;
const group = { isGroup: true, controlId: 33 } as const;

test.each([
  ['opens by its motor, whichever unit is shown', () => driveCurtain(second, true), 'levelSet', [0, -1]],
  ['goes to where the finger let go', () => moveCurtain(second, 40), 'levelSet', [1, 40 * 655]],
  ['opens with its group', () => driveCurtain(group, true), 'levelSetGroup', [33, -1]],
  ['closes with its group', () => driveCurtain(group, false), 'onoffSetWithAutoGroup', [33, false]],
  ['stops with its group', () => stopCurtain(group), 'vendorSendGroup', [33]],
])('a curtain %s', (_, act, call, values) => {
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = false;
  joinMesh([unit({ apperanceType: 'curtain' })]);
  act();
  const [[name, ...sent]] = bridge.sent();
  expect([name, sent]).toEqual([call, expect.arrayContaining(values)]);
});
