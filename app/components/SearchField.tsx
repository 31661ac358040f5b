import { StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Icon } from './Icon';
import { look } from './look';
import { TextField } from './TextField';
import { Touchable } from './Touchable';

/** Shorter lists are seen at a glance. */
const LONG_LIST = 20;

export const needsSearch = (rowCount: number): boolean => rowCount > LONG_LIST;

/** Whether a name holds all that was typed, whatever the case and the order of the words. */
export function matches(name: string, typed: string): boolean {
  const lower = name.toLowerCase();
  return typed.toLowerCase().split(/\s+/).every(word => lower.includes(word));
}

/** Above a long list, which shows only what matches while the person types. */
export function SearchField({ value, onChangeText }: { value: string; onChangeText: (text: string) => void }) {
  const name = MessageCatalog.t('search');
  return (
    <View style={styles.place}>
      <TextField
        name={name}
        placeholder={name}
        value={value}
        onChangeText={onChangeText}
        right={value !== '' && (
          <Touchable role="button" name={`${MessageCatalog.t('delete')} ${name}`} onPress={() => onChangeText('')} style={styles.clear}>
            <Icon name="DELETE_ICON" size={18} />
          </Touchable>
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  place: { marginHorizontal: look.gap, marginTop: look.gap },
  clear: { width: look.touch, height: look.touch, alignItems: 'center', justifyContent: 'center' },
});
