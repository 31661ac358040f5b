import { bridge, joinMesh, LAMP as CURTAIN, LAMP_BYTES as ADDRESS, unit } from '../mesh/control/fakeMesh';
import { CurtainUtil } from './CurtainUtil';

beforeEach(() => joinMesh([unit({ apperanceType: 'curtain' })]));

test.each<[keyof typeof CurtainUtil, number[], number[]]>([
  ['clearCurtainStroke', [], [43]],
  ['openRollerCurtainStroke', [], [85, 3, 1]],
  ['closeRollerCurtainStroke', [], [85, 3, 2]],
  ['stopRollerCurtainStroke', [], [85, 3, 3]],
  ['deleteRollerCurtainStroke', [], [85, 3, 7]],
  ['setRollerCurtainStrokeUp', [], [85, 3, 9, 1]],
  ['setRollerCurtainStrokeDown', [], [85, 3, 9, 2]],
  ['setRollerShutterWithAngleUp', [0], [85, 2, 25, 0, 0]],
  ['setRollerShutterWithAngleDown', [300], [85, 2, 26, 44, 1]],
  ['setRollerShutterWithAngleCalibrationValue', [90], [138, 90, 0]],
  ['setRollerShutterWithAngleCalibrationValue', [65536 + 90], [138, 90, 0]],
  ['getRollerShutterWithAngleCalibrationValue', [], [137]],
])('%s(%p) sends its frame', (operation, values, frame) => {
  const run = CurtainUtil[operation] as (btAddr: string, ...values: number[]) => void;
  run(CURTAIN, ...values);
  run('AABBCCDDEEFF', ...values);
  expect(bridge.sent()).toEqual([['vendorSend', ADDRESS, 0, 5, frame]]);
});

test('the default angle of slats is stored as their power-up state', () => {
  CurtainUtil.setCurtainAngle(CURTAIN, 1, 65535);
  CurtainUtil.setCurtainAngle('', 1, 65535);
  expect(bridge.sent()).toEqual([['powerupStateSet', ADDRESS, 1, [3, 0, 255, 255], 0]]);
});
