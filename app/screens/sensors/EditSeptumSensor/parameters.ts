import type { Choice } from '../../../components/SettingRows';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { isSeptumSensor } from '../../../mesh/devices/DeviceFunctionByPidCidUtil/fixedProducts';
import { ambrel24GSensor, septumSensor } from '../../../mesh/frames/sensors';
import type { Setting } from '../../../mesh/frames/setting';

/** One number of a sensor's frame. */
export interface Parameter<Field = string> {
  field: Field;
  name: MessageKey;
  note?: MessageKey;
  /** The values to choose from. Without them, the parameter is on or off. */
  values?: number[];
  /** The number of units in the frame for each unit that is displayed, such as 100 centimetres for a metre. */
  scale?: number;
  /** Just the number when this is left out. */
  text?: (value: number) => string;
  /** The text in the list of values, if it differs there. */
  choiceText?: (value: number) => string;
}

/** As the sensor's frame holds them. */
export type Values = Record<string, number>;

/** `unset` is what the virtual experience begins with. */
export interface Sensor {
  setting: Setting<Values>;
  parameters: Parameter[];
}

const range = (from: number, to: number, step = 1) => Array.from({ length: (to - from) / step + 1 }, (_, i) => from + i * step);

const CENTIMETRES = 100;
const TENTHS = 10;

const metres = (digits: number) => (centimetres: number) => `${(centimetres / CENTIMETRES).toFixed(digits)}m`;
const seconds = (value: number | string) => `${value}${MessageCatalog.t('second')}`;

export const septum: Sensor = {
  setting: {
    ...septumSensor,
    unset: {
      sensitivity: 7, detectionRange: 400, shieldingDistance: 0, filterTime: 1, departureDelaySetting: 15, admissionSensitivity: 7,
      entryDistanceIndentation: 60,
    },
  },
  parameters: [
    { field: 'sensitivity', name: 'sensitivity', note: 'sensitivity_txt1', values: range(0, 9) },
    { field: 'detectionRange', name: 'detection_range', note: 'detection_range_txt1', values: range(30, 900, 10), text: metres(1), scale: CENTIMETRES },
    { field: 'admissionSensitivity', name: 'admission_sensitivity', note: 'admission_sensitivity_txt1', values: range(0, 9) },
    { field: 'departureDelaySetting', name: 'departure_delay_setting', note: 'departure_delay_setting_txt1', values: range(0, 1500), text: seconds },
    {
      field: 'filterTime', name: 'admission_filter_time', note: 'admission_filter_time_txt1', values: range(0, 1000, 5), scale: TENTHS,
      text: tenths => seconds(tenths / TENTHS), choiceText: tenths => seconds((tenths / TENTHS).toFixed(1)),
    },
    {
      field: 'entryDistanceIndentation', name: 'entry_distance_indentation_setting', note: 'entry_distance_indentation_setting_txt1',
      values: range(0, 1000, 20), text: metres(2), choiceText: metres(1), scale: CENTIMETRES,
    },
    {
      field: 'shieldingDistance', name: 'probe_the_shielding_distance', note: 'probe_the_shielding_distance_txt1',
      values: range(0, 1000, 20), text: metres(2), choiceText: metres(1), scale: CENTIMETRES,
    },
  ] satisfies Parameter<keyof typeof septumSensor.unset>[],
};

const ambrel: Sensor = {
  setting: { ...ambrel24GSensor, unset: { detectionRange: 100, delayTime: 200, presence: 0, motion: 0, senseHighLow: 0 } },
  parameters: [
    { field: 'detectionRange', name: 'detection_range_ambrel', values: range(20, 100, 5), text: percent => `${percent}%` },
    { field: 'delayTime', name: 'delay_time_ambrel', values: range(20, 300), text: seconds },
    { field: 'presence', name: 'presence_detection' },
    { field: 'motion', name: 'micromotion_detection' },
    { field: 'senseHighLow', name: 'sense_high_low', values: [0, 1], text: isHigh => MessageCatalog.t(isHigh ? 'high' : 'low') },
  ] satisfies Parameter<keyof typeof ambrel24GSensor.unset>[],
};

export const sensorOf = (pid: number, cid: number): Sensor => (isSeptumSensor(pid, cid) ? septum : ambrel);

/** The choices for the parameter of this name, in the units that are displayed. */
export function choicesOf(title: string, pid: number, cid: number): Choice<number>[] {
  const parameter = sensorOf(pid, cid).parameters.find(({ name }) => MessageCatalog.t(name) === title);
  const { values = [], scale = 1, text = String, choiceText = text } = parameter ?? {};
  return values.map(value => ({ value: value / scale, name: choiceText(value) }));
}
