import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { ConfirmSheet } from '../../../components/PickerSheet';
import { SlideRow } from '../../../components/SlideRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { DayNode, Light } from '../../../mesh/day/nodes';
import type { RhythmNew } from './RhythmNew';

const { t } = MessageCatalog;
const MOVING = 0;
const RELEASED = 1;

interface NodeSheetProps {
  page: RhythmNew;
  node: DayNode;
  name: string;
  onClose: () => void;
}

/** Sets the light of one part of the day. The lamp shows it meanwhile. */
export function NodeSheet({ page, node, name, onClose }: NodeSheetProps) {
  const [light, setLight] = useState<Light>({ level: node.level, temp: node.temp });
  const [first] = useState(light);
  useEffect(() => page.show(first, 'temperature', RELEASED), [page, first]);
  const slide = (part: 'level' | 'temperature', gesture: 0 | 1) => (value: number) => {
    const changed = part === 'level' ? { ...light, level: value } : { ...light, temp: value };
    setLight(changed);
    page.show(changed, part, gesture);
  };
  const row = { min: 0, max: 100 };
  return (
    <ConfirmSheet
      title={`${t('brightness_and_color_temperature_setting')}(${name} ${node.time})`}
      isTitleLong
      onClose={onClose}
      onConfirm={() => {
        onClose();
        page.light(node.key, light);
      }}
    >
      <ScrollView style={styles.rows} contentContainerStyle={styles.content}>
        <SlideRow {...row} name={t('level')} value={light.level} text={`${light.level}%`} onMove={slide('level', MOVING)} onRelease={slide('level', RELEASED)} />
        <SlideRow {...row} name={t('temperature')} of="temperature" value={light.temp} text={`${light.temp}%`} onMove={slide('temperature', MOVING)} onRelease={slide('temperature', RELEASED)} />
      </ScrollView>
    </ConfirmSheet>
  );
}

const styles = StyleSheet.create({
  rows: { flexGrow: 0, flexShrink: 1 },
  content: { paddingVertical: 12 },
});
