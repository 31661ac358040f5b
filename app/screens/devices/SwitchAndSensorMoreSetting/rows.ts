import { UNREAD } from '../../../components/SettingRows';
import { AppGlobals, type HomeMesh } from '../../../core/AppGlobals';
import { withProgress } from '../../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { FennickSwitchUtil } from '../../../home/gateway/FennickSwitchUtil';
import { readSunTimes } from '../../../home/sensors/sunTimes';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { getApperance } from '../../../mesh/devices/products';
import { offeredAngles } from '../../curtains/defaultAngle';
import type { LiveValues } from './liveValues';
import type { SwitchAndSensorMoreSetting } from './SwitchAndSensorMoreSetting';

type Page = SwitchAndSensorMoreSetting;
type Told = Partial<LiveValues>;

/** `role`: the user may change it. `real`: not the virtual experience. `mains`: not a battery device. `online`: reachable. */
export type Check = 'role' | 'real' | 'mains' | 'online';

export interface Row {
  name: MessageKey;
  /** If missing, every device has the row, or it appears with the device's answer. */
  isFor?: (page: Page) => boolean;
  /** The value that the device is asked for. */
  of?: keyof LiveValues;
  /** The row can be tapped before the value is known. */
  isAlwaysOpen?: boolean;
  /** Undefined while that is not known. */
  value?: (told: Told, page: Page) => string | undefined;
  /** The value is too long to be shown beside the name. */
  isLong?: boolean;
  /** Red, green and blue first. */
  colours?: (told: Told) => readonly number[] | undefined;
  isOn?: (told: Told) => boolean | undefined;
  hasNews?: (page: Page) => boolean;
  /** Run in this order when the row is tapped. */
  checks?: readonly Check[];
  press?: (page: Page) => void;
  change?: (page: Page, isOn: boolean) => void;
  /** Also shown with a downloaded theme. */
  isInAllThemes?: boolean;
}

const { t } = MessageCatalog;
const { SWITCH_LAYOUT_FNPK: FNPK, SWITCH_LAYOUT_QVR: QVR, getSwitchButtons } = SwitchLayoutConst;
const {
  getPwmFreqs, isAmbrel, isAmbrelSensorNew, isCurtain1, isCurtainRollerShutter, isDreamCurtain, isMcu, isPowerSwitch, isRollerShutterWithAngleCurtain,
  isSensor, isSwitchBgRGB, isSwitchWithVibrateMotion, isVQSwitch,
} = DeviceFunctionByPidCidUtil;

const ORANGE = [0, 1];
/** Stands for the version of a second processor that only forwards serial data. */
const NO_VERSION = '串口通';
const HERTZ = 1000;

const vibrates = (page: Page) => page.isPanel && page.is(isSwitchWithVibrateMotion);
const isRadar = (page: Page) => page.is(isAmbrel, isAmbrelSensorNew);
const isCurtain = ({ params: { pid, cid } }: Page) => getApperance(cid, pid) === AppGlobals.APPEARANCE_MOTORIZED_CURTAINS;
const isShutterWithSlats = (page: Page) => page.is(isRollerShutterWithAngleCurtain);

/** Parameters of the page with a battery device's statistics. If a panel's number of keys is unknown, it shows all that are reported. */
function operatingStatus({ params: { pid, cid } }: Page, { wakeDuration, totalWorkingHours, presses }: LiveValues['running']) {
  const keys = getSwitchButtons(pid, cid);
  const operationalStatusData = (keys > 0 ? presses.slice(0, keys) : presses).map((number, key) => (
    { name: `${t('panel_switch')}${key + 1}${t('number_of_keystrokes_per_keystroke')}`, number }
  ));
  return { wakeDuration, totalWorkingHours, operationalStatusData };
}

/** Rows about what the device does. */
export const workRows: readonly Row[] = [
  { name: 'current_battery_level', of: 'battery', value: ({ battery }) => battery && `${battery.batteryPercent}%` },
  {
    name: 'lock_switch_setting', isFor: page => page.isPanel && !page.is(isPowerSwitch) && !page.hasLayout(FNPK, QVR),
    checks: ['online', 'role'], press: ({ navigation, device }) => navigation.navigate('LockSetting', device),
  },
  {
    name: 'panel_vibration', isFor: vibrates, of: 'vibration', isOn: ({ vibration }) => vibration && vibration.vibration !== 0,
    checks: ['online'], change: ({ settings }, isOn) => void settings.change('vibration', { vibration: Number(isOn) }),
  },
  {
    name: 'backlight_sensing', isFor: vibrates, of: 'backlightSensing', isOn: ({ backlightSensing }) => backlightSensing && backlightSensing.motionDuration !== 0,
    checks: ['online'], change: ({ settings }, isOn) => void settings.change('backlightSensing', { motionDuration: Number(isOn) }),
  },
  {
    name: 'dazzling_light', isFor: page => page.is(isSwitchBgRGB), of: 'zones', colours: ({ zones }) => zones?.colours, checks: ['online'],
    press: ({ navigation, device, settings }) => navigation.navigate('DazzlingLight', {
      ...device, callback: (colours: number[]) => settings.received('zones', { unused: 0, colours }),
    }),
  },
  {
    name: 'direction', isInAllThemes: true, isFor: page => isCurtain(page) && (AppGlobals.IS_THEME_IMAGE_LOCAL || page.is(isCurtain1)),
    value: (_, { state: { isReversed } }) => t(isReversed ? 'reverse' : 'default'), checks: ['real'], press: page => page.setState({ dialog: 'direction' }),
  },
  {
    name: 'default_angle', isFor: page => page.is(isDreamCurtain, isRollerShutterWithAngleCurtain), of: 'slats', checks: ['online'],
    value: ({ slats }, { device }) => slats && (slats.degrees === offeredAngles(device)[0] ? t('default') : `${slats.degrees}°`),
    press: ({ navigation, device, settings }) => navigation.navigate('AngleSetting', {
      ...device, angle: settings.values.get().slats!.degrees, callback: degrees => settings.received('slats', { degrees }),
    }),
  },
  {
    name: 'stroke_setting', isFor: page => page.is(isCurtainRollerShutter, isRollerShutterWithAngleCurtain),
    checks: ['real', 'online'], press: ({ navigation, device }) => navigation.navigate('StrokeSetting', device),
  },
  { name: 'current_angle', isFor: isShutterWithSlats, of: 'slatCalibration', value: ({ slatCalibration }) => slatCalibration && String(slatCalibration.value) },
  {
    name: 'angle_settings', isFor: isShutterWithSlats, checks: ['real', 'online'],
    press: ({ navigation, device, settings }) => navigation.navigate('RollerShutterWithAngleAngleSetting', { ...device, callback: () => void settings.probe(['slatCalibration']) }),
  },
  {
    name: 'frequency', isFor: ({ params: { pid, cid } }) => getPwmFreqs(pid, cid).length > 0, of: 'frequency', checks: ['online'],
    value: ({ frequency }) => frequency && `${Math.floor(frequency.frequency / HERTZ)}${t('frequency_unit')}`,
    press: ({ navigation, device, settings }) => navigation.navigate('FrequencySelect', {
      ...device, callback: (kilohertz: number) => settings.received('frequency', { frequency: kilohertz * HERTZ }),
    }),
  },
  {
    name: 'homepage_settings', isFor: page => page.hasLayout(QVR), checks: ['online'],
    press: ({ navigation, device }) => navigation.navigate('QVRHomePageSettings', device),
  },
  {
    name: 'reboot_the_device', isFor: page => page.hasLayout(FNPK, QVR), checks: ['online', 'role'],
    press: ({ device }) => FennickSwitchUtil.resetPanel(device.btAddr),
  },
  {
    name: 'sync_setting', isFor: page => page.hasLayout(FNPK, QVR) && getSwitchButtons(page.params.pid, page.params.cid) === 0, checks: ['online', 'role'],
    async press(page) {
      const { device: { btAddr }, params: { roomId = 0 } } = page;
      if (!page.hasLayout(FNPK)) return page.navigation.navigate('QVRScreenSync', { btAddr, roomId });
      // Without the home's position, the panel would use the sun times of the equator.
      if (await withProgress(readSunTimes())) FennickSwitchUtil.setFennickLocation(btAddr);
    },
  },
  {
    name: 'disable_sensing', isFor: page => page.is(isSensor) && page.params.isSensorOnOff !== false, of: 'sensing', isOn: ({ sensing }) => sensing && !sensing.isOn,
    checks: ['online'], change: ({ settings }, isDisabled) => void settings.change('sensing', { isOn: !isDisabled }),
  },
  {
    name: 'indicator_led_on_off', isFor: isRadar, of: 'indicator', isOn: ({ indicator }) => indicator && indicator.onOff === 1,
    checks: ['online'], change: ({ settings }, isOn) => void settings.change('indicator', { onOff: Number(isOn) }),
  },
  {
    name: 'ambrel_sensor_on_off', isInAllThemes: true, isFor: isRadar, of: 'recognition', isOn: ({ recognition }) => recognition?.isOn,
    checks: ['real', 'online'], change: ({ settings }, isOn) => void settings.change('recognition', { isOn }),
  },
  {
    name: 'backlight_color', of: 'keyColour', value: ({ keyColour }) => keyColour && t(String(keyColour.colour) === String(ORANGE) ? 'orange' : 'white'),
    checks: ['role', 'real', 'online'],
    press: ({ navigation, device, settings }) => navigation.navigate('SwitchBgColor', { ...device, callback: () => void settings.probe(['keyColour']) }),
  },
  {
    name: 'indicator_led_on_off', isFor: page => page.isPanel && page.is(isVQSwitch),
    checks: ['role', 'real', 'online'], press: ({ navigation, device }) => navigation.navigate('VQSwitchColor', device),
  },
  {
    name: 'operational_status', of: 'running', checks: ['role', 'real', 'online'],
    press: page => page.navigation.navigate('DeviceOperationalStatus', { ...page.device, ...operatingStatus(page, page.settings.values.get().running!) }),
  },
];

/** Rows about what the device is. */
export const deviceRows: readonly Row[] = [
  {
    name: 'current_version', isInAllThemes: true, value: (_, { state }) => state.version || UNREAD, checks: ['role', 'real', 'online'],
    // Firmware that was installed meanwhile is no longer offered.
    hasNews: ({ params, state }) => params.isOta && state.version === params.version,
    press: ({ navigation, device, params: { appId }, state: { version } }) => navigation.navigate('Firmware', { ...device, version, appId, isMcu: false }),
  },
  { name: 'firmware_information', value: (_, { params: { cid, pid } }) => `${cid} ${pid}` },
  { name: 'address', isInAllThemes: true, isLong: true, value: (_, { params }) => params.btAddr },
  {
    name: 'mcu_version', isFor: page => page.is(isMcu), of: 'controller', value: ({ controller }) => controller && (controller.version || NO_VERSION),
    // A controller that has lost its firmware reports no version, but needs an update most.
    isAlwaysOpen: true, checks: ['role', 'real', 'online'],
    press: ({ navigation, device, params: { appId }, settings }) => navigation.navigate('Firmware', {
      ...device, ...settings.values.get().controller, appId, isMcu: true,
    }),
  },
  {
    name: 'current_area', value: (_, { area }) => area.name, checks: ['role', 'real', 'mains', 'online'],
    press: page => page.navigation.navigate('ChangeArea', {
      ...page.device, areaData: page.state.areas, currentAreaItem: page.area, callback: (area: HomeMesh | null) => area && page.setState({ area }),
    }),
  },
];
