import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Dialog } from '../../components/Dialog';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { TextField } from '../../components/TextField';
import { MessageCatalog } from '../../core/MessageCatalog';

/** Asks who will get the home: the name to show, and the account. */
export function HandOverDialog({ onClose, onConfirm }: { onClose: () => void; onConfirm: (name: string, account: string) => void }) {
  const { t } = MessageCatalog;
  const [name, setName] = useState('');
  const [account, setAccount] = useState('');
  return (
    <Dialog onClose={onClose} onConfirm={() => onConfirm(name.trim(), account.trim())}>
      <Text style={styles.label}>{t('user_name')}</Text>
      <TextField name={t('user_name')} value={name} onChangeText={setName} placeholder={t('please_input_user_name')} />
      <Text style={[styles.label, styles.nextLabel]}>{t('account')}</Text>
      <TextField name={t('account')} value={account} onChangeText={setAccount} placeholder={t('please_input_account')} autoComplete="off" />
    </Dialog>
  );
}

const styles = StyleSheet.create({
  label: { marginBottom: 8, fontSize: look.small, color: look.faint },
  nextLabel: { marginTop: 16 },
});
