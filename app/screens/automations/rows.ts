import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { AdvancedSceneAction, ScheduleEntry, SceneDocument } from '../../core/types/gateway';
import { timerTarget, type HomeLists } from './targets';

/** One choice of how a timer repeats, as its editor takes it. */
export interface RepeatChoice {
  /** 0 once, 1 every day, 2 working days, 3 weekend; with `router` 1 a weekday from Sunday, 0. */
  key: number;
  time: string;
  router: 0 | 1;
  /** All weekdays that are chosen. */
  date: number[];
  isChecked?: boolean;
}

export interface TimerRow {
  timer: ScheduleEntry;
  isOn: boolean;
  /** "Weekend 7:05". */
  when: string;
  repeat: RepeatChoice[];
  /** "all" for a timer that starts a scene. */
  kind: string;
  action: string;
  scene?: { sceneId: number; sceneName: string };
  targets: ReturnType<typeof timerTarget>[];
}

const weekdays = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;

function repeatOf({ dateType, date }: ScheduleEntry): RepeatChoice[] {
  const { t } = MessageCatalog;
  const preset = (key: number, name: MessageKey, days = date): RepeatChoice[] => [{ key, time: t(name), router: 0, date: days }];
  const weekendDays = date.filter(day => day === 0 || day === 6).length;
  if (dateType === 'once') return preset(0, 'execution_once', []);
  if (date.length === 7) return preset(1, 'every_day');
  if (date.length === 5 && weekendDays === 0) return preset(2, 'working_day');
  if (date.length === 2 && weekendDays === 2) return preset(3, 'week_day');
  return date.map(day => ({ key: day, time: t(weekdays[day]), router: 1, date }));
}

function whenOf({ dateType, hour, minute }: ScheduleEntry, repeat: readonly RepeatChoice[]): string {
  const time = `${hour}:${String(minute).padStart(2, '0')}`;
  const days = [...repeat].sort((a, b) => a.key - b.key).map(choice => choice.time).join('');
  return dateType === 'once' ? time : `${days} ${time}`;
}

/** A timer that runs once is over when its moment has passed, though the gateway keeps it switched on. */
const isOver = ({ dateType, date }: ScheduleEntry) => dateType === 'once' && date[0] < Math.trunc(Date.now() / 1000);

function sceneOf({ parameter: [sceneId] }: AdvancedSceneAction, { advancedScene }: SceneDocument, { scenes }: HomeLists): TimerRow['scene'] {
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
    const repeat = repeatOf(timer);
    const scene = last.type === 'all' ? sceneOf(last, document, lists) : undefined;
    return {
      timer, isOn: timer.onoff && !isOver(timer), when: whenOf(timer, repeat), repeat, kind: last.type, action: last.action,
      scene, targets: scene ? [] : actions.map(action => timerTarget(action, lists)),
    };
  });
}
