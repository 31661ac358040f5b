import { View } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';
import { CCTSlide } from './CCTSlide';
import { ListRow } from './ListRow';

const STEP = 50;

interface KelvinRowProps {
  name: string;
  /** Undefined while the lamp has not told it yet. */
  kelvin?: number;
  min: number;
  max: number;
  /** While the finger moves. */
  onChange?: (kelvin: number) => void;
  onRelease: (kelvin: number) => void;
}

/** From warm to cold white, among the rows of a `Section`. */
export function KelvinRow({ name, kelvin, min, max, onChange, onRelease }: KelvinRowProps) {
  return (
    <View>
      <ListRow title={name} value={kelvin === undefined ? '–' : `${kelvin} K`} />
      {kelvin !== undefined && (
        <CCTSlide
          name={name} min={min} max={max} step={STEP} defaultValue={kelvin}
          width={AppGlobals.SLIDER_WIDTH + 60} height={44} thumbSize={AppGlobals.THUMB_SIZE} processHeight={AppGlobals.SLIDER_HEIGHT} borderRadius={AppGlobals.SLIDER_BORDER_RADIUS}
          thumbImage="CONTROL_BRIGH_ICON_BUTTON" backgroundImage="CONTROL_OTC_ICON_STRIP"
          onChange={onChange} onAfterChange2={onRelease}
        />
      )}
    </View>
  );
}
