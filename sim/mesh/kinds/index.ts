import { day } from '../abilities/day';
import { membership } from '../abilities/membership';
import { music } from '../abilities/music';
import { partnerPanel } from '../abilities/partnerDevices';
import { powerUp } from '../abilities/powerUp';
import { scenes } from '../abilities/scenes';
import { sleep } from '../abilities/sleep';
import { together, type Behaviour } from '../commands';
import type { DeviceState } from '../state';
import { airGateway, airPanel } from './airPanel';
import { curtain } from './curtain';
import { gateway } from './gateway';
import { lamp } from './lamp';
import { panel, panelWithLoad, screenPanel } from './panel';
import { motionTarget, sensor } from './sensor';
import { serialModule } from './serialModule';

const everyDevice = together(membership, scenes, day, powerUp, motionTarget, sleep);

const kinds: Record<DeviceState['kind'], Behaviour> = {
  light: together(everyDevice, lamp),
  curtain: together(everyDevice, curtain),
  sensor: together(everyDevice, sensor),
  switch: together(everyDevice, panel, partnerPanel),
  gateway: together(everyDevice, gateway),
  // Some air panels have the backlight of a wall switch.
  HVAC: together(everyDevice, airPanel, panel),
  module485: together(everyDevice, serialModule),
};
const loadedSwitch = together(everyDevice, panelWithLoad);
const specials = { screen: together(everyDevice, screenPanel), music: together(everyDevice, lamp, music), indoorUnits: together(everyDevice, airGateway) };

export const behaviourOf = ({ kind, hasLoad, special }: DeviceState): Behaviour =>
  special ? specials[special] : hasLoad ? loadedSwitch : kinds[kind];
