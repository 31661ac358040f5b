import { day } from '../abilities/day';
import { membership } from '../abilities/membership';
import { scenes } from '../abilities/scenes';
import { together, type Behaviour } from '../commands';
import type { DeviceState } from '../state';
import { curtain } from './curtain';
import { gateway } from './gateway';
import { lamp } from './lamp';
import { panel, panelWithLoad } from './panel';
import { motionTarget, sensor } from './sensor';

const everyDevice = together(membership, scenes, day, motionTarget);

const kinds: Record<DeviceState['kind'], Behaviour> = {
  light: together(everyDevice, lamp),
  curtain: together(everyDevice, curtain),
  sensor: together(everyDevice, sensor),
  switch: together(everyDevice, panel),
  gateway: together(everyDevice, gateway),
  HVAC: everyDevice,
};
const loadedSwitch = together(everyDevice, panelWithLoad);

export const behaviourOf = ({ kind, hasLoad }: DeviceState): Behaviour => (hasLoad ? loadedSwitch : kinds[kind]);
