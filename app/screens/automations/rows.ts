import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { daysOf } from '../../commands/sceneDocument';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { AdvancedSceneAction, ScheduleEntry, SceneDocument } from '../../core/types/gateway';
import { dayNames, timeText, type Days } from '../timers/repeat';
import { timerTarget, type HomeLists } from './targets';

export interface TimerScene {
  sceneId: number;
  sceneName: string;
}

export interface TimerRow {
  timer: ScheduleEntry;
  isOn: boolean;
  /** "Weekend 7:05". */
  when: string;
  /** Undefined when it never runs. */
  days?: Days;
  /** The scene that the timer starts. It has no targets then. */
  scene?: TimerScene;
  targets: ReturnType<typeof timerTarget>[];
}

const whenOf = ({ hour, minute }: ScheduleEntry, days?: Days): string =>
  (days?.length ? `${dayNames(days).join(' ')} ` : '') + timeText(hour, minute);

/** A timer that runs once is over when its moment has passed, though the gateway keeps it switched on. */
const isOver = ({ dateType, date }: ScheduleEntry) => dateType === 'once' && date[0] < Math.trunc(Date.now() / 1000);

function sceneOf({ parameter: [sceneId] }: AdvancedSceneAction, { advancedScene }: SceneDocument, { scenes }: HomeLists): TimerScene {
  const sceneName = scenes.find(scene => scene.sceneId === sceneId)?.name
    ?? advancedScene.find(({ id }) => id === sceneId && id >= AdvanceSceneConstants.ADVANCE_SCENE_STATIC_ID_START)?.name
    ?? MessageCatalog.t('button_setting4') + sceneId;
  return { sceneId, sceneName };
}

/** The timers that do something, in the document's order. */
export function timerRows(document: SceneDocument, lists: HomeLists): TimerRow[] {
  return document.schedule.flatMap(timer => {
    const actions = document.advancedScene.find(({ id }) => id === timer.id)?.actions ?? [];
    const last = actions.at(-1);
    if (!last) return [];
    const days = daysOf(timer);
    const scene = last.type === 'all' ? sceneOf(last, document, lists) : undefined;
    return {
      timer, isOn: timer.onoff && !isOver(timer), when: whenOf(timer, days), days,
      scene, targets: scene ? [] : actions.map(action => timerTarget(action, lists)),
    };
  });
}

/** When the next one-time timer will be over; undefined if there is none. */
export function nextEnd({ schedule }: SceneDocument): number | undefined {
  const ends = schedule.filter(timer => timer.onoff && timer.dateType === 'once' && !isOver(timer)).map(({ date }) => 1000 * (date[0] + 1));
  return ends.length ? Math.min(...ends) : undefined;
}
