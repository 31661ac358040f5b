import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { SegmentRow } from '../../../components/SegmentRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LampControls } from '../../lights/colour/LampControls';
import { RuverizColorControl } from './RuverizColorControl';

function RuverizColorControlView({ screen: page, state: { lamp } }: ViewProps<RuverizColorControl>) {
  const { index } = lamp.target as { index: number };
  return (
    <Page title={page.params.name} scrolls>
      {page.hasParts && <Section><SegmentRow choices={page.parts} chosen={index} onChoose={unit => page.choose(unit)} /></Section>}
      <LampControls key={index} lamp={lamp} isProfessional={false} />
      {page.canSense && <Section><ListRow title={MessageCatalog.t('sensing')} onPress={() => page.openSensing()} /></Section>}
    </Page>
  );
}

export default screen(RuverizColorControl, RuverizColorControlView);
