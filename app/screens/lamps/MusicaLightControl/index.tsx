import { ScrollView, View } from 'react-native';
import { ActionSheet } from '../../../components/ActionSheet';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { SlideRow } from '../../../components/SlideRow';
import { TabView } from '../../../components/TabView';
import { Toggle } from '../../../components/Toggle';
import { WaitingRows } from '../../../components/WaitingRows';
import { musicSceneIcons } from '../../../core/iconFiles';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable, usePart } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { BrightnessRow, Wheel } from '../../lights/colour/rows';
import { timeText } from '../../timers/repeat';
import { builtInScenes } from '../musicScenes';
import { PictureTile, pictureGrid } from '../PictureTile';
import { MusicaLightControl } from './MusicaLightControl';

type PageProps = { page: MusicaLightControl };
const { t } = MessageCatalog;

function MusicaLightControlView({ screen: page, state }: ViewProps<MusicaLightControl>) {
  const { lamp, params } = page;
  const isOn = usePart(lamp.light, ({ onOff }) => onOff);
  const { isAdjusting } = state;
  const right = (
    <>
      <NavButton name={t(isAdjusting ? 'button_setting11' : 'color_adjust')} icon={isAdjusting ? 'TD_ICON_CJ_PRE' : 'TD_ICON_SP_PRE'} onPress={() => page.setState({ isAdjusting: !isAdjusting })} />
      <NavButton name={t(isOn ? 'off' : 'on')} icon={isOn ? 'LAMP_ON' : 'LAMP_OFF'} onPress={() => lamp.toggle()} />
    </>
  );
  return (
    <Page title={params.name} right={right} scrolls={isAdjusting}>
      {isAdjusting ? <Adjustment page={page} volume={state.volume} /> : (
        <TabView tabs={[t('welmora_tips1'), t('welmora_tips2'), t('timer')]} page={state.page} onPage={shown => page.show(shown)}>
          {shown => [<BuiltIn key={0} page={page} />, <Own key={1} page={page} />, <Timers key={2} page={page} />][shown]}
        </TabView>
      )}
      {state.question === 'menu' && (
        <ActionSheet
          title={state.chosen!.name} onClose={() => page.ask()}
          actions={[
            { name: t('edit'), onPress: () => page.editScene() },
            { name: t('delete'), onPress: () => page.ask('delete'), isWarning: true },
          ]}
        />
      )}
      {state.question === 'delete' && (
        <Dialog title={state.chosen!.name} message={t('modal_txt1')} isWarning onClose={() => page.ask()} onConfirm={() => void page.deleteScene()} />
      )}
    </Page>
  );
}

function Adjustment({ page, volume }: PageProps & { volume?: number }) {
  const name = t('volume_adjust');
  return (
    <>
      <Section><Wheel lamp={page.lamp} /></Section>
      <Section><BrightnessRow lamp={page.lamp} /></Section>
      <Section>
        {volume === undefined
          ? <ValueRow name={name} onPress={() => {}} />
          : <SlideRow name={name} unit="%" of="distance" min={0} max={100} value={volume} onRelease={to => void page.setVolume(to)} />}
      </Section>
    </>
  );
}

const BuiltIn = ({ page }: PageProps) => (
  <ScrollView contentContainerStyle={pictureGrid}>
    {builtInScenes().map((scene, index) => <PictureTile key={scene.sceneId} name={scene.name} picture={musicSceneIcons.TD_IMAGE[index]} onPress={() => page.play(scene)} />)}
  </ScrollView>
);

const Own = ({ page }: PageProps) => (
  <ScrollView contentContainerStyle={pictureGrid}>
    {page.state.scenes.map(scene => (
      <PictureTile
        key={scene.sceneId} name={scene.name} picture={musicSceneIcons.TD_IMAGE_NEW[scene.icon] ?? musicSceneIcons.TD_IMAGE_NEW[0]}
        onPress={() => page.play(scene)} onLongPress={() => void page.openMenu(scene)}
      />
    ))}
    <PictureTile name={t('add_scene')} picture="ICON_CHANGJING_ADD" isAddTile onPress={() => page.addScene()} />
  </ScrollView>
);

function Timers({ page }: PageProps) {
  const timers = useObservable(page.schedule.all);
  return (
    <View style={{ flex: 1 }}>
      <ScrollView style={{ flex: 1 }}>
        {!timers && <WaitingRows />}
        {timers?.length === 0 && <EmptyState />}
        <Section>
          {timers?.map(timer => {
            const time = timeText(timer.hour, timer.minute);
            return (
              <ListRow
                key={timer.id} title={time} subtitle={t('link_scene')} value={page.nameOf(timer)} onPress={() => page.openTimer(timer)}
                right={<Toggle name={time} isOn={timer.isEnabled} onChange={() => page.schedule.toggle(timer)} />}
              />
            );
          })}
        </Section>
      </ScrollView>
      <View style={{ padding: look.gap }}><Button title={t('add_auto_scene')} disabled={!timers} onPress={() => page.addTimer()} /></View>
    </View>
  );
}

export default screen(MusicaLightControl, MusicaLightControlView);
