import { BleUtil } from '../../mesh/BleUtil';
import { ask, write } from '../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import {
  airPanelBacklight, airPanelBacklightDuration, airPanelLock, airPanelMotion, panelAirTypes, panelCompensation,
} from '../../mesh/frames/airPanels';
import { backlightHours, keyColour, panelBacklight, zoneColours } from '../../mesh/frames/panels';
import { type Access, keptBy, toldBy } from '../LiveSettings';

export interface AirPanel {
  btAddr: string;
  pid: number;
  cid: number;
}

const { isBgDuration, isSwitchBgColor, isSwitchBgRGB } = DeviceFunctionByPidCidUtil;

/** Some air panels have the backlight of a wall switch. */
const switchBacklight = (btAddr: string): Access<{ bgLevel: number }> => ({
  async read() {
    const told = await ask(btAddr, panelBacklight);
    return told && { bgLevel: BleUtil.qxLevel2Percent(told.backlight) };
  },
  write: ({ bgLevel }) => write(btAddr, panelBacklight, { backlight: BleUtil.qxPercent2Level(bgLevel) }),
});

/** All settings that one of the products may have. */
export const panelSettings = ({ btAddr, pid, cid }: AirPanel) => ({
  airType: keptBy(btAddr, panelAirTypes),
  compTemp: keptBy(btAddr, panelCompensation),
  bgDuration: keptBy(btAddr, airPanelBacklightDuration),
  bgLevel: isSwitchBgColor(pid, cid) ? switchBacklight(btAddr) : keptBy(btAddr, airPanelBacklight),
  lock: keptBy(btAddr, airPanelLock),
  motion: keptBy(btAddr, airPanelMotion),
  keyColour: toldBy(() => ask(btAddr, keyColour)),
  hours: toldBy(() => ask(btAddr, backlightHours)),
  zones: toldBy(() => ask(btAddr, zoneColours)),
});

type Settings = ReturnType<typeof panelSettings>;
export type PanelValues = { [Name in keyof Settings]: Settings[Name] extends Access<infer Value> ? Value : never };

export const settingsOf = ({ pid, cid }: AirPanel): (keyof PanelValues)[] => [
  'airType', 'compTemp',
  ...(isBgDuration(pid, cid) ? ['bgDuration', 'lock', 'motion'] as const : ['bgLevel'] as const),
  ...(isSwitchBgColor(pid, cid) ? ['keyColour', 'hours'] as const : []),
  ...(isSwitchBgRGB(pid, cid) ? ['zones'] as const : []),
];
