import { ListRow } from '../../components/ListRow';
import { Page } from '../../components/Page';
import { Section } from '../../components/Section';
import { isProvider } from '../../core/conditions';
import { MessageCatalog } from '../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../core/Screen';

declare module '../../core/routes' {
  interface RouteParams {
    AuxiliaryFunctions: undefined;
  }
}

/** The installer's tools. */
class AuxiliaryFunctions extends Screen<object> {
  state = {};
}

function AuxiliaryFunctionsView({ screen: { navigation } }: ViewProps<AuxiliaryFunctions>) {
  const { t } = MessageCatalog;
  const tag = 'AuxiliaryFunctions';
  return (
    <Page title={t('auxiliary_functions')} scrolls>
      <Section>
        <ListRow title={t('diagnostics_center')} onPress={() => navigation.navigate('DiagnosticsCenter')} />
        <ListRow title={t('project_management')} onPress={() => navigation.navigate('ProjectManagement', { type: tag, tag })} />
        <ListRow title={t('lighting_products')} onPress={() => navigation.navigate('LightingProducts')} />
        <ListRow title={t('fault_detection')} onPress={() => navigation.navigate('FaultDetection')} />
        {isProvider() && <ListRow title={t('remote_management')} onPress={() => navigation.navigate('ProjectManagement', { type: 'remote', tag })} />}
      </Section>
    </Page>
  );
}

export default screen(AuxiliaryFunctions, AuxiliaryFunctionsView);
