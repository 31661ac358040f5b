import { useState } from 'react';
import { ActionSheet } from '../../../components/ActionSheet';
import { Dialog } from '../../../components/Dialog';
import { look, theme } from '../../../components/look';
import { QrCode } from '../../../components/QrCode';
import { Text } from '../../../components/Text';
import { TextField } from '../../../components/TextField';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ViewProps } from '../../../core/Screen';
import { roleNames, shownName } from '../../../home/members/homeMembers';
import { HandOverDialog } from '../HandOverDialog';
import { OwnerCodeDialog } from '../OwnerCode';
import { RemovalQuestions } from '../RemovalQuestions';
import type { HomeDetails } from './HomeDetails';

type Props = ViewProps<HomeDetails>;

/** One at a time. */
export function HomeDialogs(props: Props) {
  const { screen: page, state } = props;
  const { question, qrValue, receiver, members } = state;
  const { t } = MessageCatalog;
  const close = () => page.ask();
  switch (question) {
    case 'share':
      return (
        <Dialog title={page.savedName} message={`${t('current_home_owner')}${page.owner ? shownName(page.owner) : ''}`} onClose={close}>
          <QrCode name={t('share_home')} text={qrValue} />
        </Dialog>
      );
    case 'leave':
      return <LeaveDialog {...props} />;
    case 'receivers':
      return (
        <ActionSheet
          title={t('move_to')} onClose={close}
          actions={(members || []).filter(({ authority }) => authority !== 'owner').map(member => ({
            name: `${shownName(member)}, ${t(roleNames[member.authority])}`,
            onPress: () => page.setState({ receiver: member, question: 'move' }),
          }))}
        />
      );
    case 'move':
      return receiver && (
        <Dialog message={`${t('move_to_tips1')}"${shownName(receiver)}"${t('move_to_tips2')}`} isWarning onClose={close} onConfirm={() => void page.moveOwnership()} />
      );
    case 'handOver':
      return <HandOverDialog onClose={close} onConfirm={(name, account) => void page.handOver(name, account)} />;
    case 'remove':
      return <RemovalQuestions onClose={close} onConfirm={() => void page.remove()} />;
    case 'removeOwned':
      return (
        <OwnerCodeDialog
          state={state} isWarning onSend={() => void page.sendCode()} onClose={close} onCancel={() => page.cancelRemoval()}
          onConfirm={code => void page.remove(code)}
        />
      );
    default:
      return null;
  }
}

function LeaveDialog({ screen: page }: Props) {
  const { t } = MessageCatalog;
  const [name, setName] = useState('');
  return (
    <Dialog title={t('leave_home_tips')} isWarning onClose={() => page.ask()} onConfirm={() => void page.leave(name)}>
      <Text style={{ marginBottom: look.inset, lineHeight: 21, color: theme().text.warn }}>{t('leave_home_tips1')}</Text>
      <TextField name={t('leave_home_tips2')} placeholder={t('leave_home_tips2')} value={name} onChangeText={setName} />
    </Dialog>
  );
}
