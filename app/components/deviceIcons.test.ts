import { AppGlobals } from '../core/AppGlobals';
import { builtInCatalogue } from '../core/catalogue';
import { loadProducts } from '../mesh/devices/PidCidCache';
import { deviceIcon, type DeviceLike } from './deviceIcons';

const { CURTAIN_TYPE, SWITCH_TYPE, LIGHT_TYPE, GATE_WAY, SENSOR_TYPE } = AppGlobals;
const cid = 32771;

beforeAll(() => loadProducts(builtInCatalogue()));

test.each<[DeviceLike, string | undefined]>([
  [{ apperanceType: SWITCH_TYPE, pid: 146, cid }, 'MBKG8_ICON'],
  [{ apperanceType: SWITCH_TYPE, pid: 123, cid }, 'MBKG6_ICON'],
  [{ apperanceType: SWITCH_TYPE, pid: 174, cid }, 'SHEBEI_ICON_YKQ1'],
  [{ apperanceType: SWITCH_TYPE, pid: 135, cid }, 'SHEBEI_ICON_YKQ1'],
  [{ apperanceType: SWITCH_TYPE, pid: '127', cid: '32771' }, 'SHEBEI_ICON_YKQ6'],
  [{ apperanceType: SWITCH_TYPE, pid: 86, cid }, 'MBKG4_YKQ_ICON'],
  [{ apperanceType: SWITCH_TYPE, pid: 132, cid }, 'MBKG4_ICON'],
  [{ apperanceType: SWITCH_TYPE, pid: 119, cid }, 'CMP_ICON'],
  [{ apperanceType: SWITCH_TYPE, pid: 106, cid }, undefined],
  [{ apperanceType: SWITCH_TYPE, pid: 9999, cid }, undefined],
  [{ apperanceType: CURTAIN_TYPE, pid: 121, cid, onOff: false }, 'CURTAIN_ICON_CLOSE'],
  [{ apperanceType: CURTAIN_TYPE, pid: 2, cid, onOff: true }, 'CURTAIN1_ICON'],
  [{ apperanceType: CURTAIN_TYPE, pid: 9999, cid, onOff: 0 }, 'CURTAIN1_ICON_CLOSE'],
  [{ apperanceType: SENSOR_TYPE, onOff: true }, 'DEVICE_CGQ_ICON'],
  [{ apperanceType: LIGHT_TYPE, isGroup: true, isHsl: true, onOff: true }, 'LAMPGROUP_ICON_ON'],
  [{ apperanceType: LIGHT_TYPE, isHsl: true, isCtl: true, onOff: true }, 'LAMP_ICON_RGB_PRE'],
  [{ apperanceType: GATE_WAY, isLevel: true, onOff: false }, 'LAMP_ICON_BRIGHT_NOR'],
])('%j has the icon %s', (device, name) => {
  expect(deviceIcon(device)).toBe(name);
});
