import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable, usePart } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { profileVersion, ProfileVerUtil } from '../../../mesh/devices/ProfileVerUtil';
import { timeText } from '../../scenes/items/timeText';
import { LampPage } from '../colour/LampPage';
import { ColorControl } from './ColorControl';
import { ProgramRows } from './ProgramRows';

const { t } = MessageCatalog;

function ColorControlView({ screen: page, state }: ViewProps<ColorControl>) {
  const { lamp, programs, role, params, hasPrograms } = page;
  return (
    <LampPage page={page} showsDeepest={hasPrograms}>
      {hasPrograms && <ProgramRows programs={programs} lamp={lamp} />}
      {params.isGroup && role.showsMembers && (
        <Section><ListRow title={t('fitting')} value={String(params.item?.memberCount ?? '')} onPress={() => page.openMembers()} /></Section>
      )}
      {role.isScene && <SceneRows page={page} state={state} />}
    </LampPage>
  );
}

/** How the lamp behaves as a part of a scene. */
function SceneRows({ page, state }: { page: ColorControl; state: ColorControl['state'] }) {
  const { product: { pid, cid } } = useObservable(page.lamp.kind);
  const rhythm = BleUtil.rhythmValueToTxt(usePart(page.lamp.light, () => page.rhythmValue));
  const { transitionTime, delayTime, loop } = state;
  const { isHslCtl, isFadeDuration, isKorrant } = DeviceFunctionByPidCidUtil;
  const hasOwnScenes = isKorrant(pid, cid);
  const hasRhythm = !hasOwnScenes && profileVersion(page.lamp.target) > ProfileVerUtil.SET_SCENE_RHYTHM_VERSION;
  return (
    <Section>
      {isHslCtl(pid, cid) && <ListRow title={t('loop_mode')} value={page.loops[loop].name} onPress={() => page.openLoop()} />}
      {loop === 0 && !isFadeDuration(pid, cid) && <ListRow title={t('switch_light_time')} value={timeText(transitionTime)} onPress={() => page.openTime('transitionTime')} />}
      <ListRow title={t('scene_delay_time')} value={timeText(delayTime)} onPress={() => page.openTime('delayTime')} />
      {hasRhythm && <ListRow title={t('rhythm')} value={rhythm} onPress={() => page.openRhythm()} />}
      {hasOwnScenes && <ListRow title={t('mode')} value={rhythm} onPress={() => page.openSceneMode()} />}
    </Section>
  );
}

export default screen(ColorControl, ColorControlView);
