import type { AdvancedSceneAction, ScheduleEntry, SceneDocument } from '../../app/core/types/gateway';
import type { CallName } from '../../app/mesh/QxBleApi/types';
import type { Command } from '../mesh/relayFrames';
import { success, type Services } from './services';

const EVERYONE = [255, 255, 255, 255];
const ALL_UNITS = -1;
const MINUTE_S = 60;

const calls: Record<string, CallName | undefined> = { onoff: 'onoffSet', level: 'levelSet', ctl: 'ctlSet', hsl: 'hslSet' };

/** Lamps, curtains and the home's scenes; the partners' systems are not on the mesh. */
function commandOf({ type, target, action, parameter }: AdvancedSceneAction): Command[] {
  if (action === 'scene' || action === 'sceneAuto') return [['sceneRecall', EVERYONE, ALL_UNITS, parameter[0]]];
  const call = calls[action];
  if (!call) return [];
  if (type === 'group') return [[`${call}Group` as CallName, Number(target), ...parameter]];
  const address = target.slice(0, 12).match(/../g)!.map(pair => parseInt(pair, 16)).reverse();
  return [[call, address, Math.log2(Number(target.slice(12))), ...parameter]];
}

const isDue = ({ onoff, dateType, date, hour, minute }: ScheduleEntry, now: Date) =>
  onoff && now.getHours() === hour && now.getMinutes() === minute
  && (dateType === 'week' ? date.includes(now.getDay()) : Math.trunc(date[0] / MINUTE_S) === Math.trunc(now.getTime() / 1000 / MINUTE_S));

/** Dynamic scenes, timers and key rules: one document for the whole home. */
export class GatewayScenes {
  document: SceneDocument = { advancedScene: [], schedule: [], devices: [] };
  running: { id: number }[] = [];
  /** Partner devices on the LAN and the scenes stored in them. */
  castrel = [{ uuid: 'castrel-1', scenes: [{ id: 1, name: 'Reading' }, { id: 2, name: 'Dinner' }] }];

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
      this.running = this.running.filter(scene => scene.id !== Number(id));
      if (control === 'start') this.running.push({ id: Number(id) });
      return success;
    },
    '9090 GET /homekit/devices': () => ({ devices: this.homekit }),
    '9090 POST /homekit/devices': ({ devices }) => {
      this.homekit = (devices ?? []) as string[];
      return success;
    },
  };

  /** What the timers of this minute have the mesh do, all at once. */
  due(now: Date): Command[] {
    const { schedule, advancedScene } = this.document;
    const scenes = schedule.filter(timer => isDue(timer, now)).map(({ sceneID }) => advancedScene.find(({ id }) => id === sceneID));
    return scenes.flatMap(scene => scene?.actions ?? []).flatMap(commandOf);
  }

  private has(id: number): boolean {
    return this.document.advancedScene.some(scene => Number(scene.id) === id);
  }
}
