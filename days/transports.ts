import type { HomeTab } from '../app/screens/home/HomeTab/HomeTab';
import type { ControlTile } from '../app/screens/home/HomeTab/Tiles';
import { hillcrest, lakeside } from '../sim/data/homes';
import type { Device } from '../sim/mesh/Device';
import { pause } from './clock';
import type { Day, Kind, Step } from './Day';
import type { Person } from './Person';
import { troubles } from './troubles';

const homes = [lakeside, hillcrest];

/** How long the cloud needs to notice a gateway that has gone. */
const NOTICE_MS = 15_000;
const GATEWAY_START_MS = 8000;

function gatewaysOf({ running: { world, lan } }: Day) {
  const devices = [...world.meshes.values()].flatMap(mesh => [...mesh.devices.values()]).filter(device => device.isHomeGateway);
  return { devices, lan: [...lan.gateways.values()] };
}

const hasPower = (day: Day) => gatewaysOf(day).lan.every(({ isOnLan }) => isOnLan);

/** Whether the cloud sees the gateways as online, once it has noticed. */
const areOnline = (day: Day) => hasPower(day) && day.running.broker.reachesGateways;

function tellCloud(day: Day): void {
  const online = areOnline(day);
  const tell = () => gatewaysOf(day).devices.forEach(({ btAddr }) => day.running.cloud.updateGateway(btAddr, { online }));
  setTimeout(() => areOnline(day) === online && tell(), online ? GATEWAY_START_MS : NOTICE_MS);
}

/** Of lamps, curtains and groups. */
const tilesOf = (home: HomeTab) => home.state.quickData.filter((tile): tile is ControlTile => 'quickId' in tile);

const steps: Record<string, Step> = {
  'switches Bluetooth off, or on again'({ radio }) {
    radio.setBluetooth(!radio.isBluetoothOn);
    return radio.isBluetoothOn ? 'on' : 'off';
  },
  'walks away from the lamps, or back to them'({ radio }) {
    radio.setInRange(!radio.isInRange);
    return radio.isInRange ? 'back' : 'away';
  },
  'leaves the Wi-Fi of the home, or comes back into it'(who, _, random) {
    who.line.isInWifi = !who.line.isInWifi;
    who.line.lose('lan', random.once(2));
    who.line.lose('cloud', true);
    who.networkChanged(who.network);
    return who.network.type;
  },
  'loses the internet, or has it again'({ line }, _, random) {
    line.hasInternet = !line.hasInternet;
    if (!line.hasInternet) line.lose('cloud', random.once(2));
    return line.hasInternet ? 'there' : 'gone';
  },
  'pulls the plugs of the gateways, or puts them back'(_, day, random) {
    const { devices, lan } = gatewaysOf(day);
    const isOn = !hasPower(day);
    const isSilent = random.once(2);
    for (const device of devices) device.isOffline = !isOn;
    for (const gateway of lan) {
      gateway.isOnLan = isOn;
      if (isOn) gateway.broker.door.open();
      else gateway.broker.door.shut(isSilent);
    }
    tellCloud(day);
    return isOn ? 'back' : 'pulled';
  },
  'hears that the internet of the home is down, or up again'(_, day, random) {
    const { people, running: { broker } } = day;
    broker.reachesGateways = !broker.reachesGateways;
    if (!broker.reachesGateways) for (const { line } of people) if (line.isInWifi) line.lose('cloud', random.once(2));
    tellCloud(day);
    return broker.reachesGateways ? 'up' : 'down';
  },
  'hears that the broker of the cloud is down, or up again'(_, { running: { broker: { door } } }, random) {
    if (door.isShut) door.open();
    else door.shut(random.once(2));
    return door.isShut ? 'down' : 'up';
  },
  async 'puts the app away for a while'(who, _, random) {
    who.appChanged('background');
    await pause(random.below(30_000));
    who.appChanged('active');
  },
  async 'closes the app and opens it again'(who) {
    who.closesApp();
    await pause(1000);
    await who.opensApp();
  },
  'touches a tile on the home tab'({ home }, _, random) {
    const tile = random.one(tilesOf(home));
    if (tile) home.tiles.toggle(tile);
    return tile?.name;
  },
  'goes to another area'({ app: { AppGlobals }, home }) {
    const { uid, meshes } = homes.find(known => known.uid === AppGlobals.UUID) ?? {};
    const next = meshes?.find(({ meshId }) => meshId !== String(AppGlobals.MESH_ID));
    if (next) home.homes.choose({ isHome: false, netId: next.meshId, pwd: next.password, name: next.name, uuid: uid } as never);
    return next?.name;
  },
  'goes to the other home'({ app: { AppGlobals }, home }) {
    const next = homes.find(({ uid }) => uid !== AppGlobals.UUID)!;
    home.homes.choose({ isHome: true, uuid: next.uid, name: next.name } as never);
    return next.name;
  },
  'has bad luck with the server': troubles['has bad luck with the server'],
  'has bad luck with the gateway': troubles['has bad luck with the gateway'],
};

/** What a step may have broken, until the same step repairs it. Bluetooth comes last, as it hides whether other transports work again. */
const repairs: Readonly<Record<string, (who: Person, day: Day) => boolean>> = {
  'hears that the broker of the cloud is down, or up again': (_, { running }) => !running.broker.door.isShut,
  'hears that the internet of the home is down, or up again': (_, { running }) => running.broker.reachesGateways,
  'pulls the plugs of the gateways, or puts them back': (_, day) => hasPower(day),
  'loses the internet, or has it again': ({ line }) => line.hasInternet,
  'leaves the Wi-Fi of the home, or comes back into it': ({ line }) => line.isInWifi,
  'walks away from the lamps, or back to them': ({ radio }) => radio.isInRange,
  'switches Bluetooth off, or on again': ({ radio }) => radio.isBluetoothOn,
};

const homeOf = ({ app: { AppGlobals } }: Person) => homes.find(({ uid }) => uid === AppGlobals.UUID);

/** The devices that the phone reaches over its current transport, and that are awake. */
function devicesOf(person: Person, { running: { world } }: Day) {
  const { isOnBluetooth, AppGlobals } = person.app;
  const meshIds = isOnBluetooth() ? [String(AppGlobals.MESH_ID)] : homeOf(person)!.meshes.map(({ meshId }) => meshId);
  return meshIds.flatMap(meshId => world.meshes.get(meshId)!.awake);
}

const lampsOf = (person: Person, day: Day) => devicesOf(person, day).filter(({ state }) => state.kind === 'light');

function isReachable(person: Person, day: Day): boolean {
  const { radio, line } = person;
  const byCloud = areOnline(day) && line.reachesCloud && !day.running.broker.door.isShut;
  const byLan = hasPower(day) && line.isInWifi && homeOf(person)!.meshes.length > 1;
  return (radio.isBluetoothOn && radio.isInRange) || byCloud || byLan;
}

/** For each person. */
const forAll = (contradicts: (person: Person, day: Day) => readonly string[] | Promise<readonly string[]>) => async (day: Day) => {
  const found: string[] = [];
  for (const person of day.people) found.push(...(await contradicts(person, day)).map(text => `${person.name}: ${text}`));
  return found;
};

const forReached: typeof forAll = contradicts => forAll((person, day) => (isReachable(person, day) ? contradicts(person, day) : []));

const MOST_IN_A_MINUTE = 7;
/** Time for the phone to find a transport again. */
const BACK_MS = 90_000;

const isShownOn = ({ app }: Person, { btAddr }: Device): boolean => app.unitNow({ controlId: btAddr, index: 0, group: [] }).onOff;

/** Checks that each of two taps reaches the lamp, and is shown to everyone who reaches the lamp. */
async function contradictingTaps(day: Day, lamp: Device, what: string, tap: () => void): Promise<string[]> {
  const found: string[] = [];
  const [unit] = lamp.units;
  for (const time of ['first', 'second']) {
    const before = unit.isOn;
    tap();
    await pause(8000);
    if (unit.isOn === before) found.push(`the ${time} tap on ${what} does not reach the lamp`);
    for (const person of day.people) {
      const isWrong = isReachable(person, day) && lampsOf(person, day).includes(lamp) && isShownOn(person, lamp) !== unit.isOn;
      if (isWrong) found.push(`after the ${time} tap on ${what} it looks ${unit.isOn ? 'off' : 'on'} to ${person.name}, and is not`);
    }
  }
  return found;
}

const conditions: Kind['conditions'] = {
  'a home counts as reached when a road leads there, and only then': forAll((person, day) => {
    const { app: { AppGlobals }, home } = person;
    const isReached = isReachable(person, day);
    return [
      ...((AppGlobals.JOIN_MESH === 1) === isReached ? [] : [`JOIN_MESH is ${AppGlobals.JOIN_MESH}`]),
      ...(home.state.isJoinMesh === isReached ? [] : [`the title says ${home.state.isJoinMesh}`]),
    ];
  }),
  'nobody waits any more': forAll(({ app: { feedback }, home }) => [feedback.get().busy, home.state.dialog].flatMap(text => text ?? [])),
  'the cloud is asked no more often than once in a few seconds': async ({ running: { installation: { log } } }) => {
    log.length = 0;
    await pause(60_000);
    const counts = new Map<string, number>();
    for (const { at, what } of log) {
      const asked = what.replace(/\?.*/, '');
      if (at === 'cloud' || at === 'mqtt') counts.set(asked, (counts.get(asked) ?? 0) + 1);
    }
    return [...counts].filter(([, count]) => count > MOST_IN_A_MINUTE).map(([asked, count]) => `${asked}: ${count} times a minute`);
  },
  'whoever reaches a home sees all its devices as there': forReached((person, day) => {
    const { app: { unitsNow }, home } = person;
    const devices = devicesOf(person, day);
    // A gateway that has come back is only listed after the next query.
    const missing = devices.filter(({ btAddr, isHomeGateway }) => !isHomeGateway && !unitsNow().device(btAddr));
    const dead = tilesOf(home).filter(({ isLine, isGroup, quickId }) => !isLine && (isGroup || devices.some(({ btAddr }) => btAddr === quickId)));
    return [...missing.map(({ state }) => `${state.name} is missing`), ...dead.map(({ name }) => `the tile of ${name} is offline`)];
  }),
  'a tap switches a lamp, also one on the home tab, and everybody sees it, also from afar': forReached(async (person, day) => {
    const { app: { MeshUtil }, home } = person;
    const lamps = lampsOf(person, day);
    const last = lamps.at(-1)!;
    const found = await contradictingTaps(day, last, last.state.name, () => MeshUtil.onOff(last.btAddr, 0, !isShownOn(person, last)));
    const tileOf = (lamp: Device) => tilesOf(home).find(({ quickId }) => quickId === lamp.btAddr);
    const onTab = lamps.find(tileOf);
    if (!onTab) return found;
    return [...found, ...await contradictingTaps(day, onTab, `the tile of ${onTab.state.name}`, () => home.tiles.toggle(tileOf(onTab)!))];
  }),
  'where no road leads, a tap switches nothing, nor does it look so': forAll(async (person, day) => {
    if (isReachable(person, day)) return [];
    const { app: { quickTileState }, home } = person;
    const isOn = () => tilesOf(home).map(tile => quickTileState(tile).onOff);
    const before = isOn();
    for (const tile of tilesOf(home)) home.tiles.toggle(tile);
    await pause(3000);
    return String(isOn()) === String(before) ? [] : [`${before} has become ${isOn()}`];
  }),
  'who switches a lamp by hand is seen in the app': forReached(async (person, day) => {
    const lamp = lampsOf(person, day).at(-1)!;
    const [unit] = lamp.units;
    unit.changeByHand({ level: unit.isOn ? 0 : 100 });
    await pause(6000);
    return isShownOn(person, lamp) === unit.isOn ? [] : [lamp.state.name];
  }),
};

export const transports: Kind = {
  homes, steps, pauseMs: 30_000,
  conditions: {
    ...conditions,
    'all of this holds after each thing that works again, too': async (day, random) => {
      const found: string[] = [];
      for (const [step, isFine] of Object.entries(repairs)) {
        for (const person of day.people) {
          if (isFine(person, day)) continue;
          day.tell(`${person.name} ${step}`);
          await steps[step](person, day, random);
          await pause(BACK_MS);
          for (const contradicts of Object.values(conditions)) found.push(...(await contradicts(day, random)).map(text => `${step}: ${text}`));
        }
      }
      return found;
    },
  },
};
