import { ScrollView, StyleSheet, View } from 'react-native';
import { MessageCatalog, type MessageKey } from '../core/MessageCatalog';
import { Dialog } from './Dialog';
import { look } from './look';
import { Text } from './Text';

/** Each line holds a part of the screen and its purpose, separated by at least two spaces. */
export function HelpDialog({ lines, onClose }: { lines: readonly MessageKey[]; onClose: () => void }) {
  return (
    <Dialog closesOutside onClose={onClose} buttons={[{ name: MessageCatalog.t('close'), onPress: onClose }]}>
      <ScrollView>
        {lines.map(line => {
          const [subject, purpose] = MessageCatalog.t(line).split(/\s{2,}/);
          return (
            <View key={line} style={styles.line}>
              <Text style={styles.subject}>{subject}</Text>
              <Text style={styles.purpose}>{purpose}</Text>
            </View>
          );
        })}
      </ScrollView>
    </Dialog>
  );
}

const styles = StyleSheet.create({
  line: { paddingVertical: 7, gap: 3 },
  subject: { fontWeight: '600' },
  purpose: { fontSize: look.small, lineHeight: 18, color: look.faint },
});
