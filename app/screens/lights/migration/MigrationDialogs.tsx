import { Dialog } from '../../../components/Dialog';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { FoundDevices } from '../../adding/FoundDevices';
import type { Migration } from './Migration';

export function MigrationDialogs({ migration }: { migration: Migration }) {
  const { t } = MessageCatalog;
  const close = () => migration.close();
  switch (useObservable(migration.dialog)) {
    case 'question':
      return <Dialog title={t('configuration_migration')} message={t('configuration_migration_tips1').trim()} onClose={close} onConfirm={() => migration.search()} />;
    case 'tooFar':
      return <Dialog message={t('remote_control_tips1')} onClose={close} buttons={[{ name: t('close'), onPress: close }]} />;
    case 'found':
      return <FoundDevices scan={migration.scan} onClose={close} onConfirm={() => migration.confirm()} />;
    default:
      return null;
  }
}
