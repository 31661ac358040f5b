import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ToggleRow, UNREAD } from '../../../components/SettingRows';
import { SlideRow } from '../../../components/SlideRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { unitNow } from '../../../mesh/devices/unitStates';
import { useUnits } from '../../../mesh/devices/useUnits';
import { MusicControllerSetting } from './MusicControllerSetting';

const { t } = MessageCatalog;

/** Before the volume is known, a step would start from nowhere. */
const NO_STEPS = { min: 1, max: -1 };

function View({ screen: page, state: { percent } }: ViewProps<MusicControllerSetting>) {
  const { onOff } = useUnits(unitNow, page.unit);
  return (
    <Page title={page.params.item.name} scrolls>
      <Section title={t('music')}>
        <ToggleRow name={t('on_off')} isOn={onOff} onChange={isOn => page.play(isOn)} />
        <SlideRow
          name={t('music_control')} value={percent ?? 0} min={0} max={100} of="distance"
          text={shown => (percent === undefined && !shown ? UNREAD : `${shown}%`)}
          limits={percent === undefined ? NO_STEPS : undefined} onRelease={to => page.setVolume(to)}
        />
      </Section>
      <Section><ListRow title={t('sensor_scene')} onPress={() => page.openScenes()} /></Section>
    </Page>
  );
}

export default screen(MusicControllerSetting, View);
