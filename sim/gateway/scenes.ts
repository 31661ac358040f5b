import type { AdvancedSceneAction, AdvancedSceneEntry, ScheduleEntry, SceneDocument } from '../../app/core/types/gateway';
import { airItemSet, indoorUnitSet } from '../../app/mesh/frames/airPanels';
import { VENDOROP_TC } from '../../app/mesh/frames/operations';
import type { CallName } from '../../app/mesh/QxBleApi/types';
import type { Command } from '../mesh/relayFrames';
import type { KeyPress, SceneRunner } from '../relay';
import { success, type Services } from './services';

const EVERYONE = [255, 255, 255, 255];
const ALL_UNITS = -1;
const MINUTE_S = 60;
/** Below it are the ids of timers. */
const FIRST_SCENE = 10000;
/** Minimum pause between two passes, however short the scene is. */
const SHORTEST_PASS_MS = 10;
/** Longer delays don't fit into a JavaScript timer. */
const LONGEST_PASS_MS = 1e9;

const calls: Record<string, CallName | undefined> = {
  onoff: 'onoffSet', level: 'levelSet', ctl: 'ctlSet', hsl: 'hslSet', dynamicFast: 'dynamicFastSet',
  // Simulated lamps don't show the colours of a loop, only that they are on.
  loopLumeno: 'onoffSet',
};
/** Patterns that run inside the lamps. Their calls take 1 to start them. */
const patterns = ['dynamicFast', 'loopLumeno'];

const AIR_PANEL = 'tcMesh';
/** An indoor unit behind an air gateway on the mesh. */
const INDOOR_UNIT = 'tcMeshs';

/** Returns the commands for lamps, curtains, air panels and the home's scenes. Partners' systems get none, as they aren't on the mesh. */
function commandOf({ type, target, action, parameter }: AdvancedSceneAction): Command[] {
  if (action === 'scene' || action === 'sceneAuto') return [['sceneRecall', EVERYONE, ALL_UNITS, parameter[0]]];
  const call = calls[action];
  const values = patterns.includes(action) ? [1] : parameter;
  if (call && type === 'group') return [[`${call}Group` as CallName, Number(target), ...values]];
  const address = target.slice(0, 12).match(/../g)?.map(pair => parseInt(pair, 16)).reverse();
  // Each item is followed by its value.
  if (action === AIR_PANEL || action === INDOOR_UNIT) {
    const unit = parseInt(target.slice(14), 16);
    return parameter.flatMap((type, index): Command[] => {
      if (index % 2) return [];
      const item = { type, value: parameter[index + 1] };
      return [['vendorSend', address, 0, VENDOROP_TC, action === AIR_PANEL ? airItemSet.make(item) : indoorUnitSet.make({ index: unit, ...item })]];
    });
  }
  if (!call) return [];
  return [[call, address, Math.log2(Number(target.slice(12))), ...values]];
}

/** Returns the commands that end an action. Toggling an active scene ends it. */
function endOf(action: AdvancedSceneAction): Command[] {
  if (action.action === 'scene' || action.action === 'sceneAuto') return [['sceneToggle', EVERYONE, ALL_UNITS, action.parameter[0]]];
  if (action.action === AIR_PANEL || action.action === INDOOR_UNIT) return commandOf({ ...action, parameter: [action.parameter[0], 0] });
  return calls[action.action] ? commandOf({ ...action, action: 'onoff', parameter: [0] }) : [];
}

const isOfAirSystem = ({ action }: AdvancedSceneAction) => action === 'airCondition' || action === 'iraccs';

const isDue = ({ onoff, dateType, date, hour, minute }: ScheduleEntry, now: Date) =>
  onoff && now.getHours() === hour && now.getMinutes() === minute
  && (dateType === 'week' ? date.includes(now.getDay()) : Math.trunc(date[0] / MINUTE_S) === Math.trunc(now.getTime() / 1000 / MINUTE_S));

/** Dynamic scenes, timers and key rules: one document for the whole home. */
export class GatewayScenes implements SceneRunner {
  document: SceneDocument = { advancedScene: [], schedule: [], devices: [] };
  running: { id: number }[] = [];
  /** Partner devices on the LAN and the scenes stored in them. */
  castrel = [{ uuid: 'castrel-1', scenes: [{ id: 1, name: 'Reading' }, { id: 2, name: 'Dinner' }] }];

  /** Sends commands to the mesh. */
  sendToMesh: (commands: Command[]) => void = () => {};
  /** Carries out an action of an air unit that the gateway reaches over the LAN. */
  driveAir: (action: AdvancedSceneAction) => void = () => {};
  /** Called when the list of running scenes has changed. */
  tell: () => void = () => {};
  /** Replaced by a wait on the installation's clock. */
  wait: (ms: number) => Promise<void> = ms => new Promise(resolve => setTimeout(resolve, ms).unref());

  /** Scenes that the next press of their key ends, even if their last pass is over. */
  private readonly begun = new Set<number>();

  /** The next member that a key starts, by the id of the fusion scene. */
  private readonly nextMembers = new Map<number, number>();

  /** What the app exposes to HomeKit. */
  homekit: string[] = [];

  readonly services: Services = {
    '9090 GET /scene/config': () => ({ result: this.document, running: this.running, castrel: this.castrel }),
    '9090 POST /scene/config': ({ config }) => {
      try {
        this.document = JSON.parse(String(config)) as SceneDocument;
      } catch {
        return { success: false };
      }
      this.running = this.running.filter(({ id }) => this.has(id));
      return success;
    },
    '9090 POST /scene/control': ({ id, control, uuid }) => {
      if (control === 'castrelScene') {
        return { success: this.castrel.some(device => device.uuid === uuid && device.scenes.some(scene => scene.id === Number(id))) };
      }
      if (!this.has(Number(id))) return { success: false };
      this.control(Number(id), control === 'start');
      return success;
    },
    '9090 GET /homekit/devices': () => ({ devices: this.homekit }),
    '9090 POST /homekit/devices': ({ devices }) => {
      this.homekit = (devices ?? []) as string[];
      return success;
    },
  };

  /** Runs the timers that are due. A timer either starts a scene, or has actions of its own that run at once. */
  runTimers(now: Date): void {
    for (const { sceneID } of this.document.schedule.filter(timer => isDue(timer, now))) {
      if (sceneID >= FIRST_SCENE) this.start(sceneID);
      else this.carryOut(this.actionsOf(this.scene(sceneID)));
    }
  }

  /** The first press of a key starts its scene, the second one ends it. Or each press starts the next member of a fusion scene. */
  runKey({ btAddr, key }: KeyPress): void {
    const rule = this.document.devices.find(known => known.mac === btAddr.replaceAll(':', '') && known.key === key);
    const scene = rule && this.scene(rule.sceneID);
    if (!scene) return;
    if (rule.func === 'next') return this.startNext(scene);
    if (!this.begun.has(scene.id)) return this.start(scene.id);
    this.stop(scene.id);
    this.carryOut(this.actionsOf(scene), true);
  }

  control(id: number, isStart: boolean): void {
    if (isStart) this.start(id);
    else this.stop(id);
  }

  private startNext({ id, advancedScenes }: AdvancedSceneEntry): void {
    const members = (advancedScenes ?? []).filter(member => this.actionsOf(this.scene(member)).length);
    const index = (this.nextMembers.get(id) ?? 0) % Math.max(1, members.length);
    this.nextMembers.set(id, index + 1);
    this.carryOut(this.actionsOf(this.scene(members[index])));
  }

  private start(id: number): void {
    const scene = this.scene(id);
    for (const ended of [id, ...(scene?.stop ?? [])]) this.stop(ended);
    if (!scene) return;
    const run = { id };
    this.running.push(run);
    this.begun.add(id);
    this.tell();
    void this.play(scene, () => this.running.includes(run)).then(() => this.end(run));
  }

  /** Plays a scene pass by pass: first its member scenes one after the other, then its own actions at their times. */
  private async play(begun: AdvancedSceneEntry, goesOn: () => boolean): Promise<void> {
    const { id } = begun;
    for (let pass = 0; goesOn(); pass++) {
      // It may have been changed since the last pass.
      const { advancedScenes, actions, actionLoopCounter, actionRoundEndTime } = this.scene(id) ?? begun;
      if (pass >= Math.max(1, actionLoopCounter)) return;
      const steps = [...(actions ?? [])].sort((a, b) => a.time - b.time);
      for (const member of (advancedScenes ?? []).flatMap(other => (other === id ? [] : this.scene(other) ?? []))) {
        if (goesOn()) await this.play(member, goesOn);
      }
      let now = 0;
      for (const step of steps) {
        if (step.time > now) await this.wait(step.time - now);
        now = step.time;
        if (goesOn()) this.carryOut([step]);
      }
      await this.wait(Math.min(Math.max(SHORTEST_PASS_MS, actionRoundEndTime - now), LONGEST_PASS_MS));
    }
  }

  private stop(id: number): void {
    this.begun.delete(id);
    this.end(...this.running.filter(run => run.id === id));
  }

  private end(...runs: { id: number }[]): void {
    const left = this.running.filter(run => !runs.includes(run));
    if (left.length === this.running.length) return;
    this.running = left;
    this.tell();
  }

  /** Its own actions, then those of its members. */
  private actionsOf(scene?: AdvancedSceneEntry): AdvancedSceneAction[] {
    const members = (scene?.advancedScenes ?? []).filter(id => id !== scene?.id).map(id => this.scene(id)?.actions ?? []);
    return [scene?.actions ?? [], ...members].flat();
  }

  private carryOut(actions: readonly AdvancedSceneAction[], isEnd = false): void {
    this.sendToMesh(actions.flatMap(isEnd ? endOf : commandOf));
    for (const action of actions.filter(isOfAirSystem)) this.driveAir(isEnd ? { ...action, parameter: [0] } : action);
  }

  private scene(wanted: number): AdvancedSceneEntry | undefined {
    return this.document.advancedScene.find(({ id }) => Number(id) === wanted);
  }

  private has(id: number): boolean {
    return this.scene(id) !== undefined;
  }
}
