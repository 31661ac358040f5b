import { StyleSheet, View } from 'react-native';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { MessageCatalog } from '../../core/MessageCatalog';

/** What the app wants the camera and the phone's files for. */
export function CameraReasons() {
  const { t } = MessageCatalog;
  return (['permission_tips1', 'permission_tips5'] as const).map((title, index) => (
    <View key={title} style={styles.reason}>
      <Text style={styles.title}>{t(title)}</Text>
      <Text style={styles.text}>{t(index ? 'permission_tips6' : 'permission_tips2').trimEnd()}</Text>
    </View>
  ));
}

const styles = StyleSheet.create({
  reason: { alignSelf: 'stretch', gap: 4 },
  title: { fontWeight: '600' },
  text: { fontSize: look.small, lineHeight: 19, color: look.faint },
});
