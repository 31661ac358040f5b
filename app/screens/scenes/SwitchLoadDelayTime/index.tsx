import { ValueRow } from '../../../components/SettingRows';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { timeText } from '../items/timeText';
import { SwitchLoadDelayTime } from './SwitchLoadDelayTime';

const { t } = MessageCatalog;

const SwitchLoadDelayTimeView = ({ screen: page, state: { transitionTime, delayTime, rhythmValue } }: ViewProps<SwitchLoadDelayTime>) => (
  <Page title={page.params.name} scrolls>
    <Section>
      {page.fades && <ValueRow name={t('switch_light_time')} value={timeText(transitionTime)} onPress={() => page.openTime('transitionTime')} />}
      <ValueRow name={t('scene_delay_time')} value={timeText(delayTime)} onPress={() => page.openTime('delayTime')} />
      {page.hasRhythm && <ValueRow name={t('rhythm')} value={BleUtil.rhythmValueToTxt(rhythmValue)} onPress={() => page.openRhythm()} />}
    </Section>
  </Page>
);

export default screen(SwitchLoadDelayTime, SwitchLoadDelayTimeView);
