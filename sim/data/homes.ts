import type { DeviceKind } from '../../app/core/deviceKinds';
import type { SceneItem } from '../../app/core/types/cloud';
import { models, type Model, type ModelName } from './models';

/** The homes of a fresh installation, from which the simulated mesh and the simulated cloud both start. Pure data. */

export interface SimHome {
  uid: string;
  name: string;
  /** `id` is that of the room's light group. Each room also gets a curtain and a sensor group. */
  rooms: { id: number; name: string }[];
  /** User groups inside a room. */
  groups: { id: number; name: string; room: number }[];
  /** Without a room it is for the whole home. */
  scenes: { id: number; name: string; icon: number; items: SceneItem[]; room?: number }[];
  meshes: SimMesh[];
  /** So far, the service provider is its only member. */
  hasNoOwner?: boolean;
}

interface SimMesh {
  uid: string;
  meshId: string;
  password: string;
  name: string;
  devices: SimDevice[];
}

export interface SimDevice {
  btAddr: string;
  name: string;
  model: ModelName;
  /** Id of the room; 0 for none. */
  room: number;
  groups: number[];
  /** Recalled by the last key of a panel, or by a sensor instead of lighting its room. */
  scene?: number;
}

export interface SimUnit {
  unit: number;
  name: string;
  appearanceType: DeviceKind;
  groupIds: number[];
}

const FIRST_GROUP = { light: 0, switch: 0, HVAC: 64, gateway: 0, module485: 0, curtain: 32, sensor: 64 };

/** Unit numbers of an air gateway: up to 64 indoor units, and 255 for all of them. */
const INDOOR_UNITS = [...Array(64).keys(), 255];

export const FIRMWARE = { major: 2, minor: 4 };
export const PROFILE_VERSION = 28;

export const modelOf = (device: SimDevice): Model => models[device.model];

/** The units as the app lists them. A switch with loads has an additional unit for its panel. */
export function unitsOf(device: SimDevice): SimUnit[] {
  const { kind, units, hasLoad, special }: Model = modelOf(device);
  const base = FIRST_GROUP[kind];
  const groupIds = [base, ...(device.room ? [base + device.room] : []), ...device.groups];
  if (special === 'indoorUnits') return INDOOR_UNITS.map(unit => ({ unit, name: device.name, appearanceType: kind, groupIds }));
  const loads = Array.from({ length: units }, (_, unit) => ({
    unit,
    name: units > 1 ? `${device.name} ${unit + 1}` : device.name,
    appearanceType: hasLoad ? 'light' : kind,
    // Slats are controlled individually, not together with the room.
    groupIds: kind === 'curtain' && unit > 0 ? [] : groupIds,
  }));
  return hasLoad ? [...loads, { unit: units, name: device.name, appearanceType: 'switch', groupIds }] : loads;
}

/** How long the sensors of a furnished home keep the lamps of their room lit. */
export const SENSOR_LIGHT_S = 60;

/** What the keys of a panel switch in a furnished home: its own loads, or the lamps of its room. */
export function keyTargets(device: SimDevice, { devices }: SimMesh): { btAddr: string; unit: number }[] {
  const { kind, units, hasLoad, buttons = 0 } = modelOf(device);
  if (kind !== 'switch') return [];
  if (hasLoad) return Array.from({ length: Math.min(units, buttons) }, (_, unit) => ({ btAddr: device.btAddr, unit }));
  const lamps = devices.filter(lamp => lamp.room === device.room && modelOf(lamp).kind === 'light');
  return lamps.slice(0, buttons).map(({ btAddr }) => ({ btAddr, unit: 0 }));
}

const hex = (byte: number) => byte.toString(16).toUpperCase().padStart(2, '0');

const address = (mesh: number, device: number): string => ['C8', '2B', hex(mesh >> 8), hex(mesh & 255), hex(device >> 8), hex(device & 255)].join(':');

function mesh(uid: string, meshId: string, password: string, name: string, devices: [ModelName, string, number, number[]?, scene?: number][]): SimMesh {
  return {
    uid, meshId, password, name,
    devices: devices.map(([model, deviceName, room, groups = [], scene], i) => ({ btAddr: address(Number(meshId), i + 1), name: deviceName, model, room, groups, scene })),
  };
}

const HSL = 5;
const CTL = 4;
const LEVEL = 3;

interface SceneState {
  /** Percent; 0 is off. */
  level: number;
  temperature?: number;
  hue?: number;
}

/** One unit's part of a scene, as the cloud keeps it. */
function part({ devices }: SimMesh, name: string, { level, temperature = -1, hue = -1 }: SceneState): SceneItem {
  const device = devices.find(known => known.name === name)!;
  const { functionId, kind } = modelOf(device);
  return {
    destType: 'unit', bdAddr: device.btAddr, unit: 0, name, appearanceType: kind,
    isHsl: functionId === HSL, isCtl: functionId === HSL || functionId === CTL, isLevel: functionId >= LEVEL,
    onOff: level > 0, level, temperature, hue, saturation: hue < 0 ? 0 : 65535,
    transitionTime: 0, delayTime: 0, deltaUV: 0, rhythmType: '', airType: '',
  };
}

const lakesideMesh = mesh('lakeside-1', '1001', '4711', 'Default region', [
  ['gateway', 'Gateway', 5],
  ['whiteLamp', 'Ceiling lamp', 1, [160]],
  ['whiteLamp', 'Spot by the window', 1, [160]],
  ['whiteLamp', 'Spot by the shelf', 1, [160]],
  ['colourLamp', 'Light strip', 1],
  ['dimmer', 'Floor lamp', 1],
  ['curtain', 'Curtain', 1],
  ['slatCurtain', 'Terrace blind', 1],
  ['panel', 'Door panel', 1],
  ['whiteLamp', 'Kitchen ceiling', 2],
  ['fourChannels', 'Worktop', 2],
  ['relay', 'Extractor light', 2],
  ['twoLoadSwitch', 'Kitchen switch', 2],
  ['motionSensor', 'Kitchen sensor', 2],
  ['colourLamp', 'Bed light', 3],
  ['dimmer', 'Reading lamp left', 3, [161]],
  ['dimmer', 'Reading lamp right', 3, [161]],
  ['rollerBlind', 'Roller blind', 3],
  ['batteryPanel', 'Bedside panel', 3],
  ['airPanel', 'Thermostat', 3],
  ['whiteLamp', 'Desk lamp', 4],
  ['socket', 'Bookcase', 4],
  ['threeLoadSwitch', 'Study switch', 4],
  ['dimmer', 'Hallway lamp', 5],
  ['motionSensor', 'Hallway sensor', 5],
  ['batterySensor', 'Door sensor', 5],
  ['slatShutter', 'Terrace shutter', 1],
  ['slatShutter', 'Balcony shutter', 3],
  ['slatShutter', 'Garden shutter', 3],
  ['touchPanel', 'Hallway screen', 5],
  ['olderSensor', 'Study sensor', 4],
]);

export const lakeside: SimHome = {
  uid: 'lakeside',
  name: 'Lakeside',
  rooms: ['Living room', 'Kitchen', 'Bedroom', 'Study', 'Hallway'].map((name, i) => ({ id: i + 1, name })),
  groups: [{ id: 160, name: 'Ceiling', room: 1 }, { id: 161, name: 'Reading lamps', room: 3 }],
  scenes: [
    {
      id: 1, name: 'Evening', icon: 1,
      items: [
        part(lakesideMesh, 'Ceiling lamp', { level: 30, temperature: 6550 }),
        part(lakesideMesh, 'Light strip', { level: 60, hue: 3640 }),
        part(lakesideMesh, 'Curtain', { level: 0 }),
      ],
    },
    {
      id: 2, name: 'Reading', icon: 2,
      items: [part(lakesideMesh, 'Floor lamp', { level: 80 }), part(lakesideMesh, 'Ceiling lamp', { level: 0 })],
    },
  ],
  meshes: [lakesideMesh],
};

const groundFloor = mesh('hillcrest-1', '1002', '2580', 'Ground floor', [
  ['gateway', 'Gateway downstairs', 1],
  ['whiteLamp', 'Lounge lamp', 1],
  ['colourLamp', 'Fireplace light', 1],
  ['dimmer', 'Dining table', 2],
  ['panel', 'Lounge panel', 1, [], 1],
  ['screenPanel', 'Dining panel', 2],
  ['touchPanel', 'Lounge screen', 1],
  ['trackController', 'Record player', 1],
  ['musicController', 'Dinner music', 2],
  ['dimmer', 'Side lamp', 1],
  ['motionSensor', 'Lounge sensor', 1, [], 1],
]);

export const hillcrest: SimHome = {
  uid: 'hillcrest',
  name: 'Hillcrest',
  rooms: ['Lounge', 'Dining room', 'Attic'].map((name, i) => ({ id: i + 1, name })),
  groups: [],
  scenes: [{ id: 1, name: 'Welcome', icon: 0, room: 1, items: [part(groundFloor, 'Fireplace light', { level: 40, hue: 3640 }), part(groundFloor, 'Side lamp', { level: 70 })] }],
  meshes: [
    groundFloor,
    mesh('hillcrest-2', '1003', '1357', 'Upper floor', [
      ['gateway', 'Gateway upstairs', 3],
      ['whiteLamp', 'Attic lamp', 3],
      ['rollerBlind', 'Skylight', 3],
      ['motionSensor', 'Stairs sensor', 3],
    ]),
  ],
};

/** A lamp or sensor of each kind that has controls of its own. */
export const showroom: SimHome = {
  uid: 'showroom',
  name: 'Showroom',
  rooms: [{ id: 1, name: 'Showroom' }],
  groups: [{ id: 160, name: 'Colours', room: 1 }],
  scenes: [],
  meshes: [
    mesh('showroom-1', '1004', '8642', 'Default region', [
      ['gateway', 'Gateway', 1],
      ['whiteLamp', 'White', 1, [160]],
      ['colourLamp', 'Colour', 1, [160]],
      ['wideColourLamp', 'Wide colour', 1],
      ['deepLamp', 'Deep', 1],
      ['dayAndNightLamp', 'Day and night', 1],
      ['chromaticLamp', 'Coordinates', 1],
      ['steppedLamp', 'Steps', 1],
      ['kelvinLamp', 'Kelvin', 1],
      ['wakingLamp', 'Waking', 1],
      ['deskLamp', 'Desk', 1],
      ['daylightLamp', 'Daylight', 1],
      ['steppedDeskLamp', 'Desk in steps', 1],
      ['nineWhitesLamp', 'Nine whites', 1],
      ['fineKelvinLamp', 'Fine kelvin', 1],
      ['oneLoopLamp', 'One loop', 1],
      ['brightAndColourLamp', 'Bright and colour', 1],
      ['twoPartDeskLamp', 'Desk in two parts', 1],
      ['glowingDeskLamp', 'Glowing desk', 1],
      ['ambientDeskLamp', 'Ambient desk', 1],
      ['musicLamp', 'Music lamp', 1],
      ['keySensor', 'Two actions', 1],
      ['presenceSensor', 'Presence', 1],
      ['radarSensor', 'Radar', 1],
      ['airPanel', 'Wall thermostat', 1],
      ['airGateway', 'Air conditioning', 1],
      ['serialModule', 'Serial line', 0],
      ['sensorWithLoad', 'Sensor with a light', 1],
      ['fiveChannels', 'Five channels', 1],
    ]),
  ],
};

/** Run by Apple Home, without an account. The address of its gateway ends in the bytes 181, 0 and 1, which give the mesh its id. */
export const appleHome: SimHome = {
  uid: 'apple',
  name: 'My home',
  rooms: [{ id: 1, name: 'Living room' }, { id: 2, name: 'Bedroom' }],
  groups: [],
  scenes: [],
  meshes: [
    mesh('apple-1', '18101', '6283', 'My home', [
      ['gateway', 'Gateway', 1],
      ['whiteLamp', 'Ceiling lamp', 1],
      ['dimmer', 'Floor lamp', 1],
      ['colourLamp', 'Bed light', 2],
    ]),
  ],
};

/** A home that the service provider can hand over to its owner. */
const harbourView: SimHome = {
  uid: 'harbour',
  name: 'Harbour View',
  rooms: [{ id: 1, name: 'Living room' }],
  groups: [],
  scenes: [],
  meshes: [mesh('harbour-1', '1006', '8264', 'Default region', [['dimmer', 'Pendant', 1]])],
  hasNoOwner: true,
};

export const homes: readonly SimHome[] = [lakeside, hillcrest, showroom, harbourView];

/** Devices still in their boxes, ready to be added to a home. */
export const unpacked: readonly SimDevice[] = mesh('', '0', '', '', [
  ['whiteLamp', '', 0], ['colourLamp', '', 0], ['panel', '', 0], ['motionSensor', '', 0], ['curtain', '', 0], ['bridge', '', 0], ['paldrixGateway', '', 0],
  ['serialModule', '', 0],
]).devices;

/** Not in generated homes: an air gateway alone has more units than many homes, and without the others benchmarks stay comparable. */
const rare: readonly ModelName[] = ['airGateway', 'sensorWithLoad', 'fiveChannels'];

/** The same number always gives the same home, of any size. */
export function homeFromSeed(seed: number, deviceCount: number): SimHome {
  let state = seed >>> 0;
  const next = (below: number) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
  const names = (Object.keys(models) as ModelName[]).filter(name => models[name].kind !== 'gateway' && !rare.includes(name));
  const rooms = Array.from({ length: 31 }, (_, i) => ({ id: i + 1, name: `Room ${i + 1}` }));
  const devices = Array.from({ length: deviceCount }, (_, i): [ModelName, string, number] => (
    i === 0 ? ['gateway', 'Gateway', 1] : [names[next(names.length)], `Device ${i}`, 1 + next(rooms.length)]
  ));
  return {
    uid: `home-${seed}`, name: `Home ${seed}`, rooms, groups: [], scenes: [],
    meshes: [mesh(`home-${seed}-1`, String(3000 + (seed % 6000)), '1234', 'Default region', devices)],
  };
}
