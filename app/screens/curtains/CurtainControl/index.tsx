import { View } from 'react-native';
import { CurtainMoves } from '../../../components/CurtainMoves';
import { LevelRow } from '../../../components/LevelLine';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { useCurrentName } from '../../currentName';
import { timeText } from '../../scenes/items/timeText';
import { CurtainControl } from './CurtainControl';

const { t } = MessageCatalog;

function CurtainControlView({ screen: page, state: { level, degrees, delayTime } }: ViewProps<CurtainControl>) {
  const { pid, cid } = page.params.item;
  const name = useCurrentName(page.params.item, page.params.item.name);
  return (
    <Page title={name} scrolls>
      <Section>
        <LevelRow name={t('angle')} of="angle" level={degrees} max={page.maxDegrees} onRelease={turned => page.turn(turned)} />
      </Section>
      <Section>
        <View>
          <LevelRow name={t('percent')} of="position" level={level} onRelease={moved => page.move(moved)} />
          <CurtainMoves name={name} pid={pid} cid={cid} onOpen={() => page.drive(true)} onStop={() => page.stop()} onClose={() => page.drive(false)} />
        </View>
      </Section>
      {page.isOfScene && (
        <Section>
          <ValueRow name={t('scene_delay_time')} value={timeText(delayTime)} onPress={() => page.openDelay()} />
        </Section>
      )}
    </Page>
  );
}

export default screen(CurtainControl, CurtainControlView);
