import { ScrollView, StyleSheet } from 'react-native';
import { Dialog } from '../../components/Dialog';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { FrameLearning } from './FrameLearning';

/** Shown while the module is learning. `title`: the event's name. */
export function LearnDialog({ learning, title, onConfirm }: { learning: FrameLearning; title: string; onConfirm: () => void }) {
  const heard = useObservable(learning.state);
  if (!heard) return null;
  return (
    <Dialog title={title} message={MessageCatalog.t('ble_485_tips3')} onClose={() => learning.stop()} onConfirm={onConfirm}>
      <ScrollView style={styles.list}>
        {[...heard.frames.keys()].map(text => (
          <ListRow key={text} title={text} isSingle checked={text === heard.chosen} onPress={() => learning.choose(text)} />
        ))}
      </ScrollView>
    </Dialog>
  );
}

const styles = StyleSheet.create({
  // Rows have their own padding. The maximum height leaves room for the message on a busy line.
  list: { flexGrow: 0, maxHeight: 6 * look.row, marginHorizontal: -20 },
});
