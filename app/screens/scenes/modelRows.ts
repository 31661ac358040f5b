import type { MessageKey } from '../../core/MessageCatalog';
import * as models from '../../home/scenes/dynamicModels';

interface ModelRow {
  model: number;
  name: MessageKey;
  tips: MessageKey;
  /** Label of its time, if it has one. */
  time?: 'time' | 'transition_time';
  hasTone?: boolean;
  hasColours?: boolean;
  hasLevel?: boolean;
}

/** The patterns of dynamic scenes that are offered to the user, with the settings of each. */
export const modelRows: readonly ModelRow[] = [
  { model: models.CUSTOMIZE, name: 'customize', tips: 'advance_scene_model_tips1' },
  { model: models.SWITCH_RACE_ONE_WAY, name: 'single_onoff_marquee', tips: 'advance_scene_model_tips2', time: 'time' },
  { model: models.LEVEL_RACE_ONE_WAY, name: 'single_level_marquee', tips: 'advance_scene_model_tips3', time: 'time', hasTone: true, hasLevel: true },
  { model: models.WHITE_RACE, name: 'temperature_marquee', tips: 'advance_scene_model_tips4', time: 'time', hasLevel: true },
  { model: models.SWITCH_RACE, name: 'onoff_marquee', tips: 'advance_scene_model_tips5', time: 'time' },
  { model: models.LEVEL_RACE, name: 'level_marquee', tips: 'advance_scene_model_tips6', time: 'time', hasTone: true, hasLevel: true },
  { model: models.LEVEL_BREATH, name: 'brightness_breathing', tips: 'advance_scene_model_tips7', time: 'transition_time', hasTone: true, hasLevel: true },
  { model: models.WHITE_BREATH, name: 'temperature_breathing', tips: 'advance_scene_model_tips8', time: 'transition_time', hasLevel: true },
  { model: models.WHITE_GRADIENT, name: 'temperature_gradient', tips: 'advance_scene_model_tips9', time: 'transition_time', hasLevel: true },
  { model: models.CHASE, name: 'track', tips: 'advance_scene_model_tips10', time: 'time', hasLevel: true },
  { model: models.COLOUR_CHANGE, name: 'rgb_loop', tips: 'advance_scene_model_tips11', time: 'transition_time', hasColours: true },
  { model: models.LEVEL_SHOW, name: 'level_show', tips: 'advance_scene_model_tips12', time: 'time', hasTone: true },
  { model: models.WHITE_SHOW, name: 'temperature_show', tips: 'advance_scene_model_tips13', time: 'time', hasLevel: true },
  { model: models.PLAIN_RACE, name: 'advance_scene_model14', tips: 'advance_scene_model_tips15', time: 'time', hasLevel: true },
  { model: models.PLAIN_BREATH, name: 'advance_scene_model15', tips: 'advance_scene_model_tips16', time: 'time', hasLevel: true },
  { model: models.PLAIN_SHOW, name: 'advance_scene_model16', tips: 'advance_scene_model_tips17', time: 'time' },
  { model: models.RHYTHM_DEMO, name: 'advance_scene_model17', tips: 'advance_scene_model_tips18' },
  { model: models.FUSION, name: 'scene', tips: 'advance_scene_model_tips14' },
];

/** For a pattern that only another app version knows, the first row is used. */
export const rowOfModel = (model: number): ModelRow => modelRows.find(row => row.model === model) ?? modelRows[0];
