import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import { panelVibration } from '../../../app/mesh/frames/panels';
import {
  backlightHours, indicatorLed, panelBacklight, panelMotionDuration, panelSettings, panelSettingsGet,
} from '../../../app/mesh/frames/settings';
import { light } from '../abilities/light';
import { panelKeys } from '../abilities/panelKeys';
import { panelScreen } from '../abilities/panelScreen';
import { keeps } from '../abilities/settings';
import { type Behaviour, together } from '../commands';
import type { Device } from '../Device';
import { buttons } from './buttons';

type PanelSettings = Parameters<typeof panelSettings.make>[0];

const settingsOf = ({ state }: Device): PanelSettings =>
  (state.settings.panel as PanelSettings | undefined) ?? { backlight: 65535, secondBacklight: 65535, vibration: 0, motionDuration: 10 };

function change(device: Device, changed: Partial<PanelSettings>): number[] {
  device.state.settings.panel = { ...settingsOf(device), ...changed };
  return [];
}

/** A wall panel. */
export const panel: Behaviour = together(buttons, panelKeys, {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      (device, data) => (data[0] === panelSettingsGet()[0] ? panelSettings.make(settingsOf(device)) : undefined),
      (device, data) => {
        const written = panelBacklight.read(data);
        return written && change(device, { backlight: written.level, secondBacklight: written.secondLevel });
      },
      (device, data) => {
        const written = panelMotionDuration.read(data);
        return written && change(device, { motionDuration: written.duration });
      },
      (device, data) => {
        const written = panelVibration.read(data);
        return written && change(device, { vibration: written.isOn });
      },
      keeps('backlightHours', backlightHours, { startHour: 0, startMinute: 0, endHour: 0, endMinute: 0 }),
      keeps('indicator', indicatorLed, { onOff: 1 }),
    ],
  },
});

/** A panel that switches lamps wired to it. */
export const panelWithLoad: Behaviour = together(light, panel);

export const screenPanel: Behaviour = together(panelWithLoad, panelScreen);
