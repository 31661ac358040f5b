import { Dialog } from '../../components/Dialog';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { Navigator } from '../../core/Screen';

/** A lamp has taken a setting, and others may get the same: `copy` opens the page on which they are chosen. */
export function CopyQuestion({ page }: { page: { navigation: Navigator; copy(): void } }) {
  const t = MessageCatalog.t;
  const close = () => page.navigation.goBack();
  const copy = () => {
    close();
    page.copy();
  };
  return <Dialog message={t('rhythm_tips7')} buttons={[{ name: t('modal_txt15'), onPress: close }, { name: t('next_step'), kind: 'main', onPress: copy }]} />;
}
