import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen } from '../../../core/Screen';
import type { Referred } from './references';

declare module '../../../core/routes' {
  interface RouteParams {
    DeviceConfigure: Referred;
  }
}

/** Where a light, a curtain or a group is used. */
export class DeviceConfigure extends Screen<object, Referred> {
  state = {};
}

const lists = [['association_scene', 'DeviceConfigureScene'], ['association_panel', 'DeviceConfigurePanel'], ['association_sensor', 'DeviceConfigureSensor']] as const;

function View({ screen: { navigation, params: { isGroup, controlId, unitIndex } } }: { screen: DeviceConfigure }) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('association_configuration')} scrolls>
      <Section>
        {lists.map(([name, route]) => <ListRow key={route} title={t(name)} onPress={() => navigation.navigate(route, { isGroup, controlId, unitIndex })} />)}
      </Section>
    </Page>
  );
}

export default screen(DeviceConfigure, View);
