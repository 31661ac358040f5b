import { useRef } from 'react';
import { StyleSheet, type TextInput } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { FieldButton } from './FieldButton';
import { Icon } from './Icon';
import { look } from './look';
import { TextField } from './TextField';
import { Touchable } from './Touchable';

interface SearchFieldProps {
  value: string;
  onChangeText: (text: string) => void;
  /** The list waits for the button, and does not follow each letter. */
  onSearch?: () => void;
}

/** Above a list. `SearchList` brings its own. */
export function SearchField({ value, onChangeText, onSearch }: SearchFieldProps) {
  const { t } = MessageCatalog;
  const input = useRef<TextInput>(null);
  const name = t(onSearch ? 'modal_txt7' : 'search');
  const clear = () => {
    onChangeText('');
    input.current?.focus();
  };
  return (
    <TextField
      ref={input}
      name={name}
      placeholder={name}
      value={value}
      onChangeText={onChangeText}
      onSubmit={onSearch}
      right={onSearch ? <FieldButton name={t('search')} onPress={onSearch} /> : value !== '' && (
        <Touchable role="button" name={`${t('delete')} ${name}`} onPress={clear} style={styles.clear}>
          <Icon name="DELETE_ICON" size={18} />
        </Touchable>
      )}
      style={styles.place}
    />
  );
}

const styles = StyleSheet.create({
  place: { marginHorizontal: look.gap, marginTop: look.gap },
  clear: { width: look.touch, height: look.touch, alignItems: 'center', justifyContent: 'center' },
});
