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

interface LevelLineProps {
  /** What is set, for assistive technology. */
  name: string;
  level: number;
  min?: number;
  max?: number;
  /** While the finger moves. */
  onChange?: (level: number) => void;
  /** Answers false when the level was refused: the thumb goes back. */
  onRelease: (level: number) => void | boolean;
  /** `level` says at once what was taken: after a refusal the thumb goes back to it. */
  isAnsweredAtOnce?: boolean;
  /** What it sets: brightness, unless it says otherwise. */
  of?: keyof typeof strips;
  /** Of the lamp whose brightness it is. */
  colour?: string;
}

/** The others are filled up to where they are set. */
const strips = {
  level: undefined, position: undefined, angle: undefined, temperature: 'CONTROL_OTC_ICON_STRIP', hue: 'CONTROL_RGB_ICON_STRIP',
} as const;

/** From dark to bright, as wide as a card: a tile's second line. */
export function LevelLine({ name, level, min = 0, max = 100, onChange, onRelease, isAnsweredAtOnce, of = 'level', colour }: LevelLineProps) {
  const isOnLight = useContext(OnLight);
  /** The thumb stays where the finger has left it until its level changes. After a refusal a new slider takes its place. */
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
        width={AppGlobals.SLIDER_WIDTH} height={50} thumbSize={AppGlobals.THUMB_SIZE} processHeight={AppGlobals.SLIDER_HEIGHT} borderRadius={AppGlobals.SLIDER_BORDER_RADIUS}
        spareFixX={95} thumbImage="CONTROL_BRIGH_ICON_BUTTON" backgroundImage={strips[of]}
        minimumTrackTintColor={isOnLight ? look.onAccent : filled} maximumTrackTintColor={look.line} isAnsweredAtOnce={isAnsweredAtOnce}
        onChange={value => onChange?.(Math.trunc(value))} onAfterChange2={release}
      />
      {hasEnds && <PlainView style={[styles.end, isLevel ? styles.bright : styles.open]}><Icon name={isLevel ? 'CONTROL_BRIGH_ICON_BRIGHT' : 'CL_ICON_XZ2'} size={isLevel ? 19 : 20} /></PlainView>}
    </PlainView>
  );
}

/** In the slider's place, for what is only on or off. */
export function StateLine({ isOn, isOffline }: { isOn: boolean; isOffline?: boolean }) {
  return <PlainView style={[styles.level, styles.state]}><Text style={[styles.word, !isOn && styles.darkWord]}>{MessageCatalog.t(isOffline ? 'offline' : isOn ? 'on' : 'off')}</Text></PlainView>;
}

interface LevelRowProps extends Omit<LevelLineProps, 'level'> {
  /** Undefined while the device has not told it: a dash takes the slider's place, so that no row below moves. */
  level?: number;
}

/** A level to set among the rows of a `Section`. */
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
  // The two ends stand under a tile's lamp and its colour button.
  end: { flex: 1, alignItems: 'center' },
  dark: { paddingLeft: 2 },
  bright: { paddingRight: 3 },
  shut: { paddingLeft: 7 },
  open: { paddingRight: 8 },
  // Below a tile's name.
  state: { alignItems: 'flex-start', justifyContent: 'flex-start', paddingLeft: look.inset + 38 },
  word: { fontSize: look.small },
  darkWord: { color: look.faint },
  unread: { justifyContent: 'flex-start', paddingHorizontal: look.inset },
  row: { paddingTop: 14 },
  name: { paddingHorizontal: look.inset, marginBottom: 8 },
});
