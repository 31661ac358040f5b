import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { levels, RuverizSelectLevel } from './RuverizSelectLevel';

const { t } = MessageCatalog;

const RuverizSelectLevelView = ({ screen: page, state }: ViewProps<RuverizSelectLevel>) => (
  <Page title={t('unmanned_action')} scrolls foot={<Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
    <Section>
      {levels.map(level => <ListRow key={level} title={`${level}%`} checked={level === state.level} isSingle onPress={() => page.choose(level)} />)}
    </Section>
  </Page>
);

export default screen(RuverizSelectLevel, RuverizSelectLevelView);
