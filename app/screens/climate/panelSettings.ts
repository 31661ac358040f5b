import { BleUtil } from '../../mesh/BleUtil';
import { ask, write } from '../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import {
  airPanelBacklight, airPanelBacklightDuration, airPanelLock, airPanelMotion, panelAirTypes, panelCompensation,
} from '../../mesh/frames/airPanels';
import { backlightHours, keyColour, panelBacklight, zoneColours } from '../../mesh/frames/panels';
import { type Access, readOnlySetting, writableSetting } from '../LiveSettings';

export interface AirPanel {
  btAddr: string;
  pid: number;
  cid: number;
}

const { isBgDuration, isSwitchBgColor, isSwitchBgRGB } = DeviceFunctionByPidCidUtil;

/** Some air panels have the backlight of a wall switch. */
const switchBacklight = (btAddr: string): Access<{ bgLevel: number }> => ({
  async read() {
    const reported = await ask(btAddr, panelBacklight);
    return reported && { bgLevel: BleUtil.qxLevel2Percent(reported.backlight) };
  },
  write: ({ bgLevel }) => write(btAddr, panelBacklight, { backlight: BleUtil.qxPercent2Level(bgLevel) }),
});

/** All settings that one of the products may have. */
export const panelSettings = ({ btAddr, pid, cid }: AirPanel) => ({
  airType: writableSetting(btAddr, panelAirTypes),
  compTemp: writableSetting(btAddr, panelCompensation),
  bgDuration: writableSetting(btAddr, airPanelBacklightDuration),
  bgLevel: isSwitchBgColor(pid, cid) ? switchBacklight(btAddr) : writableSetting(btAddr, airPanelBacklight),
  lock: writableSetting(btAddr, airPanelLock),
  motion: writableSetting(btAddr, airPanelMotion),
  keyColour: readOnlySetting(() => ask(btAddr, keyColour)),
  hours: readOnlySetting(() => ask(btAddr, backlightHours)),
  zones: readOnlySetting(() => ask(btAddr, zoneColours)),
});

type Settings = ReturnType<typeof panelSettings>;
export type PanelValues = { [Name in keyof Settings]: Settings[Name] extends Access<infer Value> ? Value : never };

export const settingsOf = ({ pid, cid }: AirPanel): (keyof PanelValues)[] => [
  'airType', 'compTemp',
  ...(isBgDuration(pid, cid) ? ['bgDuration', 'lock', 'motion'] as const : ['bgLevel'] as const),
  ...(isSwitchBgColor(pid, cid) ? ['keyColour', 'hours'] as const : []),
  ...(isSwitchBgRGB(pid, cid) ? ['zones'] as const : []),
];
