import { ActionSheet } from '../../../components/ActionSheet';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { MigrationDialogs } from '../migration/MigrationDialogs';
import type { TilePage } from './TilePage';

/** The dialogs of a long-pressed tile. */
export function MenuDialogs({ page, dialog }: { page: TilePage; dialog?: string }) {
  const t = MessageCatalog.t;
  const { menu } = page;
  const close = () => page.closeDialog();
  switch (dialog) {
    case 'tileMenu':
      return (
        <ActionSheet
          title={menu.target?.name ?? ''}
          onClose={close}
          actions={[
            ...(menu.canEdit ? [{ name: t('edit'), icon: <Icon name="ICON_BIANJI" size={22} />, onPress: () => menu.edit() }] : []),
            ...(menu.canMigrate ? [{ name: t('configuration_migration'), icon: <Icon name="ICON_BIANJI" size={22} />, onPress: () => menu.migrate() }] : []),
            ...(page.canSort ? [{ name: t('sort'), icon: <Icon name="ICON_MOVE" size={22} />, onPress: () => page.sorting.start() }] : []),
            { name: t('batch_deletion'), icon: <Icon name="ICON_QX_DELETE" size={22} />, onPress: () => menu.deleteMany() },
            { name: t('delete'), icon: <Icon name="ICON_DELETE" size={22} />, isWarning: true, onPress: () => menu.askToDelete() },
          ]}
        />
      );
    case 'delete':
      return <Dialog title={menu.deletedNames} message={t('modal_txt1')} isWarning onClose={close} onConfirm={() => void menu.confirmDelete()} />;
    default:
      return <MigrationDialogs migration={menu.migration} />;
  }
}
