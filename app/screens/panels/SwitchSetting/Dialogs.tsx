import { Dialog } from '../../../components/Dialog';
import { HelpDialog } from '../../../components/HelpDialog';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { SwitchSetting } from './SwitchSetting';

const helpLines = ['switch_tips1', 'switch_tips2', 'switch_tips3', 'switch_tips4'] as const;

interface Props {
  page: SwitchSetting;
  state: SwitchSetting['state'];
  onClose: () => void;
}

/** One at a time. */
export function Dialogs({ page, state }: Pick<Props, 'page' | 'state'>) {
  const close = () => page.closeDialog();
  switch (state.dialog) {
    case 'press': return <Dialog message={MessageCatalog.t('remote_tips1')} onClose={close} onConfirm={() => page.wake()} />;
    case 'firmware': return <NewFirmware page={page} state={state} onClose={close} />;
    case 'help': return <HelpDialog lines={helpLines} onClose={close} />;
    default: return null;
  }
}

function NewFirmware({ page, state: { version, offer }, onClose }: Props) {
  const { t } = MessageCatalog;
  const news = `${t('current_version')} ${version}\n${t('new_version')} ${page.newVersion}\n\n${t('update_tips')}\n${offer?.descriptions.join('\n')}${t('ota_tips1')}`;
  const upgrade = { name: t('ota_tips2'), onPress: () => page.upgrade(), kind: 'main' as const };
  return (
    <Dialog
      title={t('app_update_tips1')} message={news} onClose={onClose}
      buttons={offer?.force ? [upgrade] : [{ name: t('ota_tips3'), onPress: onClose }, upgrade]}
    />
  );
}
