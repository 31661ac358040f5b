import { Dialog } from '../../components/Dialog';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { Navigator } from '../../core/Screen';
import type { SyncLightSettingParams } from '../devices/SyncLightSetting';

/** A lamp has taken a setting, and others may get the same. */
export function CopyQuestion({ page }: { page: { navigation: Navigator; copied(): SyncLightSettingParams } }) {
  const t = MessageCatalog.t;
  const close = () => page.navigation.goBack();
  const copy = () => {
    close();
    page.navigation.navigate('SyncLightSetting', page.copied());
  };
  return <Dialog message={t('rhythm_tips7')} buttons={[{ name: t('modal_txt15'), onPress: close }, { name: t('next_step'), kind: 'main', onPress: copy }]} />;
}
