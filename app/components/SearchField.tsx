import { MessageCatalog } from '../core/MessageCatalog';
import { FieldButton } from './FieldButton';
import { look } from './look';
import { TextField } from './TextField';

interface SearchFieldProps {
  value: string;
  onChangeText: (text: string) => void;
  /** Searches only when the button is tapped, not on every letter. */
  onSearch?: () => void;
}

/** A search field above a list. `SearchList` has its own. */
export function SearchField({ value, onChangeText, onSearch }: SearchFieldProps) {
  const { t } = MessageCatalog;
  const name = t(onSearch ? 'modal_txt7' : 'search');
  return (
    <TextField
      name={name} placeholder={name} value={value} onChangeText={onChangeText} onSubmit={onSearch}
      isClearable={!onSearch} right={onSearch && <FieldButton name={t('search')} onPress={onSearch} />}
      style={{ marginHorizontal: look.gap, marginTop: look.gap }}
    />
  );
}
