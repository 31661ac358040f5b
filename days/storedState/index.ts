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

/** Time for the last commands to arrive, and later for the phone to find its next connection. */
const WAY_MS = 15_000;

async function goes(who: Person, isHome: boolean): Promise<void> {
  await pause(WAY_MS);
  who.goes(isHome);
  await pause(WAY_MS);
}

const transports: Record<string, Step> = {
  /** Outside, the cloud leads to the lamps. */
  async 'goes out, or comes home'(who) {
    await goes(who, !who.line.isInWifi);
    return who.line.isInWifi ? 'home' : 'out';
  },
};

const MOST_LOOKS = 40;
const PAUSE_MS = 60_000;

/** Deletes the records of devices that have left while the server refused to delete them. */
function deletesTheDead(who: Person, day: Day): void {
  const present = new Set(devicesOf(who, day).map(({ btAddr }) => btAddr));
  for (const { bdAddr } of homeOf(who, day).devices) if (!present.has(bdAddr)) who.app.removeDevice(bdAddr, false);
}

/** Ends all faults and brings everyone home. The phones then update devices that didn't answer when a scene or a group was deleted. */
async function endFaults(day: Day): Promise<void> {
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
    // Waits for work in progress. The next start of the app then corrects the records that the server has refused.
    await pause(PAUSE_MS);
    for (const person of people) {
      person.closesApp();
      await person.opensApp();
    }
    deletesTheDead(people[0], day);
  }
  const hasToTell = ({ app: { AppGlobals, pendingDeletions } }: Person) => pendingDeletions.read(AppGlobals.UUID).length > 0;
  for (let looks = 0; looks < 2 || (looks < MOST_LOOKS && people.some(hasToTell)); looks++) {
    for (const { app: { MeshUtil } } of people) MeshUtil.getAllDevices('Page1');
    await pause(PAUSE_MS);
  }
}

/** Devices, server and phones each store the state of a home. Users change it all day, and at the end all three must agree. */
export const storedState: Kind = { homes, mayMemberEdit: true, pauseMs: 20_000, steps: { ...transports, ...rooms, ...groups, ...lamps, ...scenes, ...dynamicScenes, ...troubles }, beforeChecks: endFaults, conditions };
