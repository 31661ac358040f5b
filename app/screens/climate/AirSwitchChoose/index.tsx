import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';

/** The families of air conditioning that the home gateway reaches. */
class AirSwitchChoose extends Screen<object> {
  state = {};

}

function AirSwitchChooseView({ screen: { navigation } }: ViewProps<AirSwitchChoose>) {
  const { t } = MessageCatalog;
  const open = (systemType: string) => () => navigation.navigate('AirSystemSetting', { systemType });
  return (
    <Page title={t('air_system')} scrolls>
      <Section>
        <ListRow title={t('iracc')} onPress={open(AppGlobals.SYSTEM_AIR)} />
        <ListRow title={t('orvane')} onPress={open(AppGlobals.SYSTEM_ORVANE)} />
      </Section>
    </Page>
  );
}

export default screen(AirSwitchChoose, AirSwitchChooseView);
