import type { QuickUnitTile } from '../app/core/types/home';
import { hillcrest, lakeside } from '../sim/data/homes';
import type { Unit } from '../sim/mesh/Unit';
import { pause } from './clock';
import type { Day, Kind, Step } from './Day';
import type { Person } from './Person';
import { troubles } from './troubles';

const homes = [lakeside, hillcrest];

/** How long the cloud needs to notice a gateway that has gone. */
const NOTICE_MS = 15_000;
const GATEWAY_START_MS = 8000;

function gatewaysOf({ running: { world, lan, cloud } }: Day) {
  const devices = [...world.meshes.values()].flatMap(mesh => [...mesh.devices.values()]).filter(device => device.isHomeGateway);
  return { devices, lan: [...lan.gateways.values()], tellCloud: (online: boolean) => devices.forEach(({ btAddr }) => cloud.gatewayIs(btAddr, { online })) };
}

const hasPower = (day: Day) => gatewaysOf(day).lan.every(({ isOnLan }) => isOnLan);

const steps: Record<string, Step> = {
  'switches Bluetooth off, or on again'({ radio }) {
    radio.setBluetooth(!radio.isBluetoothOn);
    return radio.isBluetoothOn ? 'on' : 'off';
  },
  'walks away from the lamps, or back to them'({ radio }) {
    radio.setInRange(!radio.isInRange);
    return radio.isInRange ? 'back' : 'away';
  },
  'leaves the Wi-Fi of the home, or comes back into it'(who, _, luck) {
    who.line.isInWifi = !who.line.isInWifi;
    who.line.lose('lan', luck.once(2));
    who.line.lose('cloud', true);
    who.networkChanged(who.network);
    return who.network.type;
  },
  'loses the internet, or has it again'({ line }, _, luck) {
    line.hasInternet = !line.hasInternet;
    if (!line.hasInternet) line.lose('cloud', luck.once(2));
    return line.hasInternet ? 'there' : 'gone';
  },
  'pulls the plugs of the gateways, or puts them back'(_, day, luck) {
    const { devices, lan, tellCloud } = gatewaysOf(day);
    const isOn = !hasPower(day);
    const isSilent = luck.once(2);
    for (const device of devices) device.isOffline = !isOn;
    for (const gateway of lan) {
      gateway.isOnLan = isOn;
      if (isOn) gateway.broker.door.open();
      else gateway.broker.door.shut(isSilent);
    }
    setTimeout(() => hasPower(day) === isOn && tellCloud(isOn), isOn ? GATEWAY_START_MS : NOTICE_MS);
    return isOn ? 'back' : 'pulled';
  },
  'hears that the broker of the cloud is down, or up again'(_, { running: { broker: { door } } }, luck) {
    if (door.isShut) door.open();
    else door.shut(luck.once(2));
    return door.isShut ? 'down' : 'up';
  },
  async 'puts the app away for a while'(who, _, luck) {
    who.appChanged('background');
    await pause(luck.below(30_000));
    who.appChanged('active');
  },
  async 'closes the app and opens it again'(who) {
    who.closesApp();
    await pause(1000);
    await who.opensApp();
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

const homeOf = ({ app: { AppGlobals } }: Person) => homes.find(({ uid }) => uid === AppGlobals.UUID);

/** Those of the home that can be reached by the road that the phone has taken, and do not sleep. */
function devicesOf(person: Person, { running: { world } }: Day) {
  const { isOnBluetooth, AppGlobals } = person.app;
  const meshIds = isOnBluetooth() ? [String(AppGlobals.MESH_ID)] : homeOf(person)!.meshes.map(({ meshId }) => meshId);
  return meshIds.flatMap(meshId => world.meshes.get(meshId)!.awake);
}

const lampsOf = (person: Person, day: Day) => devicesOf(person, day).filter(({ state }) => state.kind === 'light');

function isReachable(person: Person, day: Day): boolean {
  const { radio, line } = person;
  const byGateway = hasPower(day) && (
    (line.hasInternet && !day.running.broker.door.isShut) || (line.isInWifi && homeOf(person)!.meshes.length > 1)
  );
  return (radio.isBluetoothOn && radio.isInRange) || byGateway;
}

/** For each person. */
const forAll = (contradicts: (person: Person, day: Day) => readonly string[] | Promise<readonly string[]>) => async (day: Day) => {
  const found: string[] = [];
  for (const person of day.people) found.push(...(await contradicts(person, day)).map(text => `${person.name}: ${text}`));
  return found;
};

const forReached: typeof forAll = contradicts => forAll((person, day) => (isReachable(person, day) ? contradicts(person, day) : []));

const MOST_IN_A_MINUTE = 7;

async function taps(what: string, unit: Unit, tap: () => void, isShownOn: () => boolean): Promise<string[]> {
  const found: string[] = [];
  for (const time of ['first', 'second']) {
    const before = unit.isOn;
    tap();
    await pause(8000);
    if (unit.isOn === before) found.push(`the ${time} tap on ${what} does not reach the lamp`);
    if (isShownOn() !== unit.isOn) found.push(`after the ${time} tap ${what} looks ${isShownOn() ? 'on' : 'off'}, and is not`);
  }
  return found;
}

export const roads: Kind = {
  homes, steps, pauseMs: 30_000,
  conditions: {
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
      const { app: { unitsNow }, home: { state: { quickData } } } = person;
      const devices = devicesOf(person, day);
      // A gateway that is back by itself is seen with the next look.
      const missing = devices.filter(({ btAddr, isHomeGateway }) => !isHomeGateway && !unitsNow().device(btAddr));
      const isThere = (tile: QuickUnitTile) => tile.isGroup || devices.some(({ btAddr }) => btAddr === tile.quickId);
      const dead = quickData.filter((tile): tile is QuickUnitTile => 'quickId' in tile && !tile.isLine && isThere(tile as QuickUnitTile));
      return [...missing.map(({ state }) => `${state.name} is missing`), ...dead.map(({ name }) => `the tile of ${name} is offline`)];
    }),
    'a tap switches a lamp, also one on the home tab, and the app shows it': forReached(async (person, day) => {
      const { app: { MeshUtil, standingOf, unitNow }, home } = person;
      const lamps = lampsOf(person, day);
      const tiles = () => home.state.quickData.filter((tile): tile is QuickUnitTile => 'quickId' in tile && !tile.isGroup);
      const last = lamps.at(-1)!;
      const place = { controlId: last.btAddr, index: 0, group: [] };
      const found = await taps(last.state.name, last.units[0], () => MeshUtil.onOff(last.btAddr, 0, !unitNow(place).onOff), () => unitNow(place).onOff);
      const tile = tiles().find(({ quickId }) => lamps.some(({ btAddr }) => btAddr === quickId));
      if (!tile) return found;
      const lamp = lamps.find(({ btAddr }) => btAddr === tile.quickId)!;
      const now = () => tiles().find(({ quickId }) => quickId === tile.quickId) ?? tile;
      return [...found, ...await taps(`the tile of ${tile.name}`, lamp.units[0], () => home.tiles.toggle(now()), () => standingOf(now()).onOff)];
    }),
    'where no road leads, a tap switches nothing, nor does it look so': forAll(async (person, day) => {
      if (isReachable(person, day)) return [];
      const { app: { standingOf }, home } = person;
      const tiles = () => home.state.quickData.filter((tile): tile is QuickUnitTile => 'quickId' in tile);
      const isOn = () => tiles().map(tile => standingOf(tile).onOff);
      const before = isOn();
      for (const tile of tiles()) home.tiles.toggle(tile);
      await pause(3000);
      return String(isOn()) === String(before) ? [] : [`${before} has become ${isOn()}`];
    }),
    'who switches a lamp by hand is seen in the app': forReached(async (person, day) => {
      const lamp = lampsOf(person, day).at(-1)!;
      const [unit] = lamp.units;
      unit.changeByHand({ level: unit.isOn ? 0 : 100 });
      await pause(6000);
      return person.app.unitNow({ controlId: lamp.btAddr, index: 0, group: [] }).onOff === unit.isOn ? [] : [lamp.state.name];
    }),
  },
};
