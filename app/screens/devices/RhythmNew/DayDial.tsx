import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { look, panel, theme } from '../../../components/look';
import { RhythmDial } from '../../../components/RhythmDial';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { BleUtil } from '../../../mesh/BleUtil';
import type { DayNode } from '../../../mesh/day/nodes';
import { minuteOfDay } from '../../../mesh/day/rhythmNow';
import { nodeNames } from './names';
import type { RhythmNew } from './RhythmNew';

const { t } = MessageCatalog;
const STEP = 10;
const HANDLES = 4;

const RING = 220;
const THICK = 3;
const ROUND = Math.PI * (RING - THICK);

function LoopTestButton({ page }: { page: RhythmNew }) {
  const progress = useObservable(page.loopTest.progress);
  return (
    <>
      {progress !== undefined && (
        <Svg width={RING} height={RING} style={styles.ring} pointerEvents="none" role="progressbar" aria-label={t('rhythm_tips2')} aria-valuenow={Math.round(100 * progress)}>
          <Circle
            cx={RING / 2} cy={RING / 2} r={(RING - THICK) / 2} stroke={theme().button.specialBackground} strokeWidth={THICK} fill="none"
            strokeDasharray={[ROUND * progress, ROUND]}
          />
        </Svg>
      )}
      <Touchable role="button" name={t('rhythm_tips2')} onPress={() => void page.test()} style={[styles.button, panel()]}>
        <Text style={styles.words}>{t('rhythm_tips2')}</Text>
      </Touchable>
    </>
  );
}

/** When each part of the day begins. */
export function DayDial({ page, nodes }: { page: RhythmNew; nodes: readonly DayNode[] }) {
  /** The handle that was moved last, and where it is while a finger holds it. */
  const [moved, setMoved] = useState<{ node: number; value?: number }>({ node: 0 });
  const names = nodeNames().slice(0, HANDLES);
  const held = (node: number) => (node === moved.node ? moved.value : undefined);
  const values = names.map((_, node) => held(node) ?? Math.trunc((minuteOfDay(nodes[node].time) ?? 0) / STEP));
  const time = moved.value === undefined ? nodes[moved.node].time : BleUtil.clockTime(STEP * moved.value);
  return (
    <View style={styles.dial}>
      <Text style={styles.time}>{`${names[moved.node]} ${time}`}</Text>
      <RhythmDial
        names={names} values={values} centre={<LoopTestButton page={page} />}
        onMove={(value, node) => setMoved({ node, value })}
        onRelease={(value, node) => {
          setMoved({ node });
          page.move(node, STEP * value);
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  dial: { marginTop: 20, gap: 10 },
  time: { fontSize: look.title, fontWeight: '600', textAlign: 'center' },
  // From the top on, clockwise.
  ring: { position: 'absolute', transform: [{ rotate: '-90deg' }] },
  button: { width: 92, height: 92, borderRadius: 46, padding: 8, alignItems: 'center', justifyContent: 'center' },
  words: { fontWeight: '600', textAlign: 'center' },
});
