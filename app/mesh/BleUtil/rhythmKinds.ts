import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { MeshProfileConst as Profile } from '../profile';

interface RhythmKind {
  text: string;
  functionId: number;
  label: MessageKey;
}

const kinds: RhythmKind[] = [
  { text: 'ctl', functionId: Profile.QX_PROFILE_FUNCTION_ID_ASTRO_CTL, label: 'brightness_color_temperature_rhythm' },
  { text: 'level', functionId: Profile.QX_PROFILE_FUNCTION_ID_ASTRO_LEVEL, label: 'brightness_rhythm' },
  { text: 'temperature', functionId: Profile.QX_PROFILE_FUNCTION_ID_ASTRO_TEMPERATURE, label: 'color_temperature_rhythm' },
  ...([1, 2, 3, 4, 5, 6, 7, 8, 9] as const).map(n => ({
    text: `korrantScene${n}`,
    functionId: Profile[`QX_PROFILE_FUNCTION_ID_KORRANT_SCENE${n}`],
    label: `korrant_scene${n}` as const,
  })),
];

const kindOf = (functionId: number | string) => kinds.find(kind => kind.functionId === Number(functionId));

/** 0 if the text names no rhythm. */
export function rhythmStringToValue(text: string | undefined): number {
  return kinds.find(kind => kind.text === text)?.functionId ?? 0;
}

/** Empty if the function is not a rhythm. */
export function rhythmValueToString(functionId: number | string): string {
  return kindOf(functionId)?.text ?? '';
}

export function rhythmValueToTxt(functionId: number | string): string {
  return MessageCatalog.t(kindOf(functionId)?.label ?? 'default');
}
