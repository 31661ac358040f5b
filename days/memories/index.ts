import type { Day, Kind, Step } from '../Day';
import { pause } from '../clock';
import type { Person } from '../Person';
import { hasHappened, restorePower, troubles } from '../troubles';
import { conditions } from './conditions';
import { dynamicScenes } from './dynamic';
import { groups } from './groups';
import { devicesOf, homeOf, homes } from './home';
import { lamps } from './lamps';
import { leavesPages } from './pages';
import { rooms } from './rooms';
import { scenes } from './scenes';

/** What was sent last has arrived before, and the next road is found after. */
const WAY_MS = 15_000;

async function goes(who: Person, isHome: boolean): Promise<void> {
  await pause(WAY_MS);
  who.goes(isHome);
  await pause(WAY_MS);
}

const roads: Record<string, Step> = {
  /** Where the cloud leads to the lamps. */
  async 'goes out, or comes home'(who) {
    await goes(who, !who.line.isInWifi);
    return who.line.isInWifi ? 'home' : 'out';
  },
};

const MOST_LOOKS = 40;
const PAUSE_MS = 60_000;

/** What has left while the server refused to delete it. */
function deletesTheDead(who: Person, day: Day): void {
  const present = new Set(devicesOf(who, day).map(({ btAddr }) => btAddr));
  for (const { bdAddr } of homeOf(who, day).devices) if (!present.has(bdAddr)) who.app.removeDevice(bdAddr, false);
}

/** Everybody is at home, and everything works again. Whoever looks at the lamps then tells those that were silent when a scene or a group was deleted. */
async function comesRight(day: Day): Promise<void> {
  const { running, people } = day;
  const { installation, world } = running;
  installation.faults.length = 0;
  for (const mesh of world.meshes.values()) {
    for (const device of mesh.devices.values()) {
      const wasAway = device.isOffline || device.isAsleep;
      Object.assign(device, { isSilent: false, isAsleep: false });
      if (wasAway) restorePower(device, running);
    }
    mesh.report({ event: 'count' });
  }
  for (const person of people) if (!person.line.isInWifi) await goes(person, true);
  for (const person of people) await leavesPages(person);
  if (hasHappened(day, 'has bad luck with the server')) {
    // What is under way ends first. The next start then brings the records in line with the devices, where the server has refused some.
    await pause(PAUSE_MS);
    for (const person of people) {
      person.closesApp();
      await person.opensApp();
    }
    deletesTheDead(people[0], day);
  }
  const hasToTell = ({ app: { AppGlobals, toForget } }: Person) => toForget.read(AppGlobals.UUID).length > 0;
  for (let looks = 0; looks < 2 || (looks < MOST_LOOKS && people.some(hasToTell)); looks++) {
    for (const { app: { MeshUtil } } of people) MeshUtil.getAllDevices('Page1');
    await pause(PAUSE_MS);
  }
}

/** A home is remembered by its devices, by the server and by each phone. People change it all day, and the three have to agree. */
export const memories: Kind = { homes, mayMemberEdit: true, pauseMs: 20_000, steps: { ...roads, ...rooms, ...groups, ...lamps, ...scenes, ...dynamicScenes, ...troubles }, evening: comesRight, conditions };
