import { Button } from '../../../components/Button';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ListRow } from '../../../components/ListRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { CopyQuestion } from '../../CopyQuestion';
import { SceneRhythm } from './SceneRhythm';

const { t } = MessageCatalog;

function SceneRhythmView({ screen: page, state: { chosen, isAsking } }: ViewProps<SceneRhythm>) {
  return (
    <Page title={page.params.title} scrolls foot={<Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
      <Section>
        {page.rhythms.map(value => (
          <ListRow key={value} title={BleUtil.rhythmValueToTxt(value)} checked={value === chosen} isSingle onPress={() => page.setState({ chosen: value })} />
        ))}
      </Section>
      {isAsking && <CopyQuestion close={() => page.navigation.goBack()} copy={() => page.copy()} onClose={() => page.setState({ isAsking: false })} />}
    </Page>
  );
}

export default screen(SceneRhythm, SceneRhythmView);
