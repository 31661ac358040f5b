import { useContext, useState } from 'react';
import { StyleSheet } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';
import { MessageCatalog } from '../core/MessageCatalog';
import { AMBER } from '../images/lamps';
import { PlainView } from '../platform/plain';
import { CCTSlide } from './CCTSlide';
import { Icon } from './Icon';
import { shine } from './light';
import { look, OnLight, theme } from './look';
import { UNREAD } from './SettingRows';
import { Text } from './Text';
import { useSliderWidth } from './useSliderWidth';

interface LevelLineProps {
  /** Label for assistive technology. */
  name: string;
  level: number;
  min?: number;
  max?: number;
  /** Called while the finger moves. */
  onChange?: (level: number) => void;
  /** Returns false if the level was refused; the thumb then moves back. */
  onRelease: (level: number) => void | boolean;
  /** `level` shows accepted values at once; after a refusal the thumb returns to it. */
  isAnsweredAtOnce?: boolean;
  /** What the slider sets; brightness by default. */
  of?: keyof typeof strips;
  /** Colour of the lamp whose brightness is set. */
  colour?: string;
}

/** Pictures of the track. Tracks without one are filled up to the current value. */
const strips = {
  level: undefined, position: undefined, angle: undefined, temperature: 'CONTROL_OTC_ICON_STRIP', hue: 'CONTROL_RGB_ICON_STRIP',
} as const;

/** A slider as wide as a card: the second line of a tile. */
export function LevelLine({ name, level, min = 0, max = 100, onChange, onRelease, isAnsweredAtOnce, of = 'level', colour }: LevelLineProps) {
  const isOnLight = useContext(OnLight);
  const width = useSliderWidth();
  /** The thumb stays where it was released until `level` changes. After a refusal, a new `key` replaces the slider. */
  const [refusals, setRefusals] = useState(0);
  const release = (value: number) => {
    if (onRelease(Math.trunc(value)) === false) setRefusals(refusals + 1);
  };
  const isLevel = of === 'level';
  const hasEnds = isLevel || of === 'angle';
  const filled = colour || isLevel ? shine(colour ?? AMBER) : theme().button.specialBackground;
  return (
    <PlainView style={styles.level}>
      {hasEnds && <PlainView style={[styles.end, isLevel ? styles.dark : styles.shut]}><Icon name={isLevel ? 'CONTROL_BRIGH_ICON_DARK' : 'CL_ICON_XZ1'} size={isLevel ? 13 : 20} /></PlainView>}
      <CCTSlide
        key={refusals} name={name} min={min} max={max} step={1} defaultValue={Math.trunc(level)} showProcessText
        width={width} height={50} thumbSize={AppGlobals.THUMB_SIZE} processHeight={AppGlobals.SLIDER_HEIGHT} borderRadius={AppGlobals.SLIDER_BORDER_RADIUS}
        spareFixX={95} thumbImage="CONTROL_BRIGH_ICON_BUTTON" backgroundImage={strips[of]}
        minimumTrackTintColor={isOnLight ? look.onAccent : filled} maximumTrackTintColor={look.line} isAnsweredAtOnce={isAnsweredAtOnce}
        onChange={value => onChange?.(Math.trunc(value))} onAfterChange2={release}
      />
      {hasEnds && <PlainView style={[styles.end, isLevel ? styles.bright : styles.open]}><Icon name={isLevel ? 'CONTROL_BRIGH_ICON_BRIGHT' : 'CL_ICON_XZ2'} size={isLevel ? 19 : 20} /></PlainView>}
    </PlainView>
  );
}

/** Replaces the slider for devices that are only on or off. */
export function StateLine({ isOn, isOffline }: { isOn: boolean; isOffline?: boolean }) {
  return <PlainView style={[styles.level, styles.state]}><Text style={[styles.word, !isOn && styles.darkWord]}>{MessageCatalog.t(isOffline ? 'offline' : isOn ? 'on' : 'off')}</Text></PlainView>;
}

interface LevelRowProps extends Omit<LevelLineProps, 'level'> {
  /** Undefined until the device has reported it: a dash then takes the slider's place, so that the rows below don't move. */
  level?: number;
}

/** A level slider in a `Section`. */
export function LevelRow({ level, ...props }: LevelRowProps) {
  return (
    <PlainView style={styles.row}>
      <Text numberOfLines={2} style={styles.name}>{props.name}</Text>
      {level === undefined ? <PlainView style={[styles.level, styles.unread]}><Text style={styles.darkWord}>{UNREAD}</Text></PlainView> : <LevelLine {...props} level={level} />}
    </PlainView>
  );
}

const styles = StyleSheet.create({
  level: { height: 50, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  // Aligned with a tile's lamp and its colour button.
  end: { flex: 1, alignItems: 'center' },
  dark: { paddingLeft: 2 },
  bright: { paddingRight: 3 },
  shut: { paddingLeft: 7 },
  open: { paddingRight: 8 },
  // Aligned with a tile's name.
  state: { alignItems: 'flex-start', justifyContent: 'flex-start', paddingLeft: look.inset + 38 },
  word: { fontSize: look.small },
  darkWord: { color: look.faint },
  unread: { justifyContent: 'flex-start', paddingHorizontal: look.inset },
  row: { paddingTop: 14 },
  name: { paddingHorizontal: look.inset, marginBottom: 8 },
});
