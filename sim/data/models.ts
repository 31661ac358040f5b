/** Kinds of devices that stand in the simulated homes, with the product that each reports. Pure data. */

export const COMPANY = 32771;

/** Firmware application id of sensors that don't support the command for several devices. */
export const OLDER_SENSOR = 61907;

export interface Model {
  pid: number;
  /** Company id; only set for products of other makers. */
  cid?: number;
  /** Firmware application id. */
  appId: number;
  kind: 'light' | 'curtain' | 'sensor' | 'switch' | 'gateway' | 'HVAC' | 'module485';
  units: number;
  /** Function that each unit offers: 2 on/off, 3 level, 4 colour temperature, 5 HSL. */
  functionId: number;
  buttons?: number;
  /** A switch that drives lights itself. */
  hasLoad?: boolean;
  lowPower?: boolean;
  /** Draws the names of its buttons or what can be operated from it; plays music; or has the indoor units of an air system behind it. */
  special?: 'screen' | 'music' | 'indoorUnits';
}

const light = { appId: 61901, kind: 'light', units: 1 } as const;
const curtain = { appId: 61902, kind: 'curtain', units: 1, functionId: 3 } as const;
const sensor = { appId: 61903, kind: 'sensor', units: 1, functionId: 10 } as const;
const panel = { appId: 61904, kind: 'switch', units: 1, functionId: 11 } as const;
const panelWithLoad = { appId: 61905, kind: 'switch', functionId: 2, hasLoad: true } as const;
const gateway = { appId: 61753, kind: 'gateway', units: 1, functionId: 3 } as const;

export const models = {
  relay: { ...light, pid: 7, functionId: 2 },
  socket: { ...light, pid: 139, functionId: 2 },
  dimmer: { ...light, pid: 8, functionId: 3 },
  whiteLamp: { ...light, pid: 37, functionId: 4 },
  colourLamp: { ...light, pid: 45, functionId: 5 },
  // lamps with a character of their own
  oneLoopLamp: { ...light, pid: 51, functionId: 5 },
  deepLamp: { ...light, pid: 69, functionId: 4 },
  brightAndColourLamp: { ...light, pid: 71, functionId: 5 },
  dayAndNightLamp: { ...light, pid: 81, functionId: 4 },
  wideColourLamp: { ...light, pid: 93, functionId: 5 },
  chromaticLamp: { ...light, pid: 120, functionId: 5 },
  steppedLamp: { ...light, pid: 129, functionId: 4 },
  kelvinLamp: { ...light, pid: 137, functionId: 4 },
  wakingLamp: { ...light, pid: 151, units: 2, functionId: 4 },
  deskLamp: { ...light, pid: 159, units: 2, functionId: 4 },
  daylightLamp: { ...light, pid: 178, functionId: 4 },
  steppedDeskLamp: { ...light, pid: 191, units: 2, functionId: 4 },
  twoPartDeskLamp: { ...light, pid: 197, units: 2, functionId: 4 },
  glowingDeskLamp: { ...light, pid: 198, units: 3, functionId: 4 },
  ambientDeskLamp: { ...light, pid: 199, units: 3, functionId: 4 },
  nineWhitesLamp: { ...light, pid: 8194, functionId: 4 },
  fineKelvinLamp: { ...light, pid: 8195, functionId: 4 },
  fourChannels: { ...light, pid: 62, units: 4, functionId: 3 },
  /** One unit for each of the five outputs, and one for all together. */
  fiveChannels: { ...light, pid: 200, units: 6, functionId: 3 },
  curtain: { ...curtain, pid: 118 },
  slatCurtain: { ...curtain, pid: 121, units: 2 },
  rollerBlind: { ...curtain, pid: 117 },
  slatShutter: { ...curtain, pid: 192, units: 2 },
  motionSensor: { ...sensor, pid: 6 },
  /** Its second unit is a light that it switches itself. */
  sensorWithLoad: { ...sensor, pid: 6, units: 2 },
  olderSensor: { ...sensor, appId: OLDER_SENSOR, pid: 6 },
  keySensor: { ...sensor, pid: 61 },
  presenceSensor: { ...sensor, pid: 163 },
  radarSensor: { ...sensor, pid: 164 },
  batterySensor: { ...sensor, pid: 14, lowPower: true },
  panel: { ...panel, pid: 82, buttons: 8 },
  batteryPanel: { ...panel, pid: 11, buttons: 4, lowPower: true },
  twoLoadSwitch: { ...panelWithLoad, pid: 27, units: 2, buttons: 4 },
  threeLoadSwitch: { ...panelWithLoad, pid: 25, units: 3, buttons: 3 },
  screenPanel: { ...panelWithLoad, pid: 146, units: 1, buttons: 12, special: 'screen' },
  touchPanel: { ...panel, pid: 190, special: 'screen' },
  musicController: { ...light, pid: 161, functionId: 2, special: 'music' },
  trackController: { ...light, pid: 212, functionId: 2, special: 'music' },
  musicLamp: { ...light, pid: 107, cid: 32778, units: 2, functionId: 5, special: 'music' },
  airPanel: { appId: 61906, pid: 122, kind: 'HVAC', units: 1, functionId: 16 },
  airGateway: { appId: 61906, pid: 211, kind: 'HVAC', units: 1, functionId: 16, special: 'indoorUnits' },
  serialModule: { appId: 61908, pid: 215, kind: 'module485', units: 1, functionId: 11, buttons: 8 },
  gateway: { ...gateway, pid: 48 },
  bridge: { ...gateway, pid: 125 },
  /** Leads to a partner's system. */
  paldrixGateway: { ...gateway, pid: 213 },
} satisfies Record<string, Model>;

export type ModelName = keyof typeof models;
