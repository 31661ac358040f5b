import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';

/** What a key of a panel, a sensor or a module can do, by its `BTN_FUNC_…` number; 0 while nothing is chosen. */
const names: readonly MessageKey[] = [
  'button_setting5', 'button_setting6', 'button_setting7', 'button_setting8', 'button_setting9', 'button_setting10', 'button_setting11',
  'button_setting17', 'button_setting18', 'scene_explanation', 'rgb_switch', 'btn_func_level', 'btn_func_temperature', 'button_function1',
  'music_control', 'angle_control', 'advance_scene_model17', 'rhythm_model_btn_name', 'static_scenario_switching',
];

export const functionName = (func: number): string => MessageCatalog.t(names[func] ?? names[0]);

const {
  BTN_FUNC_SCENE, BTN_FUNC_KEY_ACTION, BTN_FUNC_SCENE_TOGGLE, BTN_FUNC_NO_USE, BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_TEMPERATURE_TOGGLE,
  BTN_FUNC_HUE_TOGGLE, BTN_FUNC_LEVEL, BTN_FUNC_TEMPERATURE, BTN_FUNC_CURTAIN_ANGLE,
} = AppGlobals;

const among = (functions: readonly number[]) => (func: number): boolean => functions.includes(func);

export const runsScene = among([BTN_FUNC_SCENE, BTN_FUNC_KEY_ACTION, BTN_FUNC_SCENE_TOGGLE]);

/** Functions with a percentage. For the two that change in steps it may be negative. */
export const hasPercent = among([
  BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_TEMPERATURE_TOGGLE, BTN_FUNC_HUE_TOGGLE, BTN_FUNC_LEVEL, BTN_FUNC_TEMPERATURE, BTN_FUNC_CURTAIN_ANGLE,
]);
export const goesInSteps = among([BTN_FUNC_LEVEL, BTN_FUNC_TEMPERATURE]);

export const needsTargets = (func: number): boolean => !runsScene(func) && func !== BTN_FUNC_NO_USE;

/** One target by its name, more by their number. */
export function namesOf(targets: readonly { name?: string }[], many: MessageKey): string {
  if (targets.length > 1) return `${targets.length}${MessageCatalog.t(many)}`;
  return targets.length ? targets[0].name ?? '' : MessageCatalog.t('nothing');
}
