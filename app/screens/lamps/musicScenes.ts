import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { PlainScene } from '../../home/scenes/plainScenes';

/** What a music lamp can play: scenes of its own, and those that people made for it. */

export interface TimedScene {
  sceneId: number;
  name: string;
}

/** The lamp counts its built-in scenes from 0; here their numbers follow those of the home's scenes. */
const FIRST_BUILT_IN = 300;
const names: readonly MessageKey[] = ['welmora_tips3', 'welmora_tips4', 'welmora_tips5', 'welmora_tips6', 'welmora_tips7', 'welmora_tips9', 'welmora_tips10'];
export const builtInScenes = (): TimedScene[] => names.map((name, number) => ({ sceneId: FIRST_BUILT_IN + number, name: MessageCatalog.t(name).trim() }));

/** How timers name a scene. */
export interface SceneRef {
  sceneId: number;
  /** 1 for the lamp's own. */
  flag: number;
}

export const refOf = (sceneId: number): SceneRef => (sceneId >= FIRST_BUILT_IN ? { sceneId: sceneId - FIRST_BUILT_IN, flag: 1 } : { sceneId, flag: 0 });
export const sceneIdOf = ({ sceneId, flag }: SceneRef): number => (flag === 1 ? FIRST_BUILT_IN + sceneId : sceneId);

/** The scenes whose only device is this lamp; groups don't count. */
export const scenesOfLamp = (scenes: readonly PlainScene[], btAddr: string): PlainScene[] =>
  scenes.filter(({ items }) => items.length > 0 && items.every(({ destType, bdAddr }) => destType !== 'unit' || bdAddr === btAddr));
