import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { Firmware } from './Firmware';

function FirmwareView({ screen: page, state: { upgrades, isAsking } }: ViewProps<Firmware>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('firmware_upgrade')} scrolls
      onTitlePress={AppGlobals.IS_THEME_IMAGE_LOCAL ? () => page.tapTitle() : undefined}
      foot={<Button title={t('check_firmware_version')} isBusy={isAsking} onPress={() => void page.check()} />}
    >
      {!upgrades && (isAsking ? <WaitingRows /> : <EmptyState isFault text={t('check_net')} />)}
      {upgrades?.length === 0 && <EmptyState text={t('no_need_update')} icon={<Icon name="CHOOSE_ICON_PRE" size={44} />} />}
      <Section>
        {upgrades?.map(upgrade => (
          <ListRow
            key={`${upgrade.newVersion} ${upgrade.uri}`} title={t('new_firmware_upgraded')} value={upgrade.newVersion}
            icon={<Icon name="GENGXIN_ICON" size={24} />} onPress={() => page.open(upgrade)}
          />
        ))}
      </Section>
    </Page>
  );
}

export default screen(Firmware, FirmwareView);
