import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import { backlightHours, panelBacklight, panelMotionDuration, panelVibration } from '../../../app/mesh/frames/panels';
import { indicatorLed } from '../../../app/mesh/frames/sensors';
import { convertible } from '../abilities/convertible';
import { light } from '../abilities/light';
import { panelKeys } from '../abilities/panelKeys';
import { panelScreen } from '../abilities/panelScreen';
import { keeps } from '../abilities/settings';
import { type Behaviour, together } from '../commands';
import { buttons } from './buttons';

const fresh = { backlight: 65535, secondBacklight: 65535, vibration: 0, motionDuration: 10 };

export const panel: Behaviour = together(buttons, panelKeys, {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      keeps('panel', panelBacklight, fresh),
      keeps('panel', panelVibration, fresh),
      keeps('panel', panelMotionDuration, fresh),
      keeps('backlightHours', backlightHours, { startHour: 0, startMinute: 0, endHour: 0, endMinute: 0 }),
      keeps('indicator', indicatorLed, { onOff: 1 }),
      convertible,
    ],
  },
});

/** A panel with lamps wired to it. */
export const panelWithLoad: Behaviour = together(light, panel);

export const screenPanel: Behaviour = together(panelWithLoad, panelScreen);
