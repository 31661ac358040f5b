import { pause, until } from '../clock';
import type { Day, Kind, Step } from '../Day';
import { hasHappened, troubles } from '../troubles';
import { chosenOn, compare } from './actions';
import { changes } from './changes';
import { dynamicSceneSteps } from './dynamicScenes';
import { home } from './home';
import { keySteps } from './keys';
import { sensorSteps } from './sensors';
import { timerSteps } from './timers';

/** Time for the last commands to reach the lamps before the user leaves. */
const TO_THE_DOOR_MS = 5000;

/** Away from home, the phone reaches the lamps through the cloud and the gateway. */
const goesOut: Step = async who => {
  const { line, app: { AppGlobals } } = who;
  await pause(TO_THE_DOOR_MS);
  who.goes(!line.isInWifi);
  await pause(10_000);
  await until(() => AppGlobals.JOIN_MESH === 1);
  return line.isInWifi ? 'home' : 'out';
};

/** Time until a device that didn't answer has received everything that it missed. */
const MISSED_MS = 660_000;

/** Ends all faults, and lets each phone query all devices once more. */
async function endFaults(day: Day): Promise<void> {
  const { running: { installation }, people } = day;
  installation.faults.splice(0);
  await pause(MISSED_MS);
  for (const { app: { MeshUtil } } of people) MeshUtil.getAllDevices('evening');
  // After a failed response, a phone shows the old timers until the next change or reconnection, so they are loaded again here.
  if (hasHappened(day, 'has bad luck with the server')) for (const { app: { AdvanceSceneUtil } } of people) await AdvanceSceneUtil.cacheDetail();
}

/** Tests what controls devices automatically, while its targets are changed and deleted. */
export const automatic: Kind = {
  homes: [home], pauseMs: 10_000, mayMemberEdit: true, areAtOnce: true,
  steps: { 'goes out, or comes home': goesOut, ...keySteps, ...sensorSteps, ...timerSteps, ...dynamicSceneSteps, ...changes, ...troubles },
  beforeChecks: endFaults,
  conditions: {
    'a page shows what was chosen on it, less what is gone': async day => {
      const found: string[] = [];
      for (const choice of chosenOn(day).values()) for (const who of day.people) found.push(...await compare(who, day, choice));
      return found;
    },
    'what acts by itself does what its page says, and nothing else': async day => {
      const found: string[] = [];
      const [who] = day.people;
      for (const { automatic } of chosenOn(day).values()) {
        const odd = await automatic.act(await automatic.look(who, day), who, day);
        found.push(...odd.map(text => `${automatic.name}: ${text}`));
      }
      return found;
    },
  },
};
