import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { G } from 'react-native-svg';
import { AppSizes } from '../core/size';
import { BleUtil } from '../mesh/BleUtil';
import { ClockFace } from './ClockFace';
import { Dial } from './Dial';
import { Icon, type IconName } from './Icon';
import { look } from './look';

/** Ten-minute slots in a day. */
const DAY = 144;
const hour = (of: number): number => 6 * of;
/** On a narrow phone, keeps the nodes away from the screen's edge, where a swipe goes back. */
const SIZE = Math.min(320, AppSizes.screen.width - 40);

interface Node {
  icon: IconName;
  /** Allowed range, in slots. That of the last node spans midnight. */
  from: number;
  to: number;
}

const nodes: readonly Node[] = [
  { icon: 'JL_ICON_RC_NORMAL', from: hour(4), to: hour(10) },
  { icon: 'JL_ICON_ZW_NORMAL', from: hour(11), to: hour(13) },
  { icon: 'JL_ICON_RL_NORMAL', from: hour(16), to: hour(20) },
  { icon: 'JL_ICON_YM_NORMAL', from: hour(21), to: hour(2) },
];

/** Clamps a time to the node's range, at the nearer end. */
export function keepWithin({ from, to }: Pick<Node, 'from' | 'to'>, value: number): number {
  if (from <= to) return Math.min(Math.max(value, from), to);
  if (value >= from || value <= to) return value;
  return value - to < from - value ? to : from;
}

export const rhythmNodes = nodes as readonly Pick<Node, 'from' | 'to'>[];

interface RhythmDialProps {
  /** Names of the nodes: sunrise, noon, sunset, fall asleep. */
  names: readonly string[];
  /** Slot of each node, counted from midnight. */
  values: readonly number[];
  onMove: (value: number, node: number) => void;
  onRelease: (value: number, node: number, time: string) => void;
  /** A separate control in the middle of the dial. */
  centre?: ReactNode;
}

/** The four nodes of a daylight rhythm on a 24-hour dial, with midnight at the bottom. */
export function RhythmDial({ names, values, onMove, onRelease, centre }: RhythmDialProps) {
  const text = (value: number) => BleUtil.clockTime(10 * value);
  return (
    <View style={styles.dial}>
      <Dial
        min={0} max={DAY} size={SIZE} face={face}
        handles={nodes.map((node, index) => ({
          name: names[index], value: values[index], text: text(values[index]), icon: <Icon name={node.icon} size={30} />, keep: value => keepWithin(node, value),
        }))}
        onMove={onMove}
        onRelease={(value, node) => onRelease(value, node, text(value))}
      />
      {centre && <View pointerEvents="box-none" style={styles.centre}>{centre}</View>}
    </View>
  );
}

/** Drawn once, as only the nodes move during a drag. */
const face = (
  <Svg width={SIZE} height={SIZE} style={StyleSheet.absoluteFill} aria-hidden>
    <G x={SIZE / 2} y={SIZE / 2}><ClockFace r={SIZE / 2 - 34} stroke={look.faint} /></G>
  </Svg>
);

const styles = StyleSheet.create({
  dial: { width: SIZE, height: SIZE, alignSelf: 'center' },
  centre: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
