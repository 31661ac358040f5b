import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { functionName, hasPercent, namesOf, runsScene } from '../functions';
import { controllerOf, isSceneTarget, NO_TRACK, ofKind, takesCurtains, takesLamps } from './button';
import type { ButtonScreen } from './ButtonScreen';
import type { Panel } from './stored';

const { t } = MessageCatalog;
const { BTN_FUNC_CUSTOM, BTN_FUNC_CURTAIN_ANGLE, BTN_FUNC_SCENE, LIGHT_TYPE, CURTAIN_TYPE } = AppGlobals;

type Part = { page: ButtonScreen<object, Panel> };

/** Rows for the button's function, and for what goes with it. */
export function JobRows({ page }: Part) {
  const { job, loops } = page;
  const { func, percent, track, trackName } = job;
  const scenes = job.targets.filter(isSceneTarget);
  return (
    <Section>
      <ListRow title={t('button_setting2')} value={func ? functionName(func) : t('please_select')} onPress={() => page.chooseFunction()} />
      {hasPercent(func) && (
        <ListRow title={t(func === BTN_FUNC_CURTAIN_ANGLE ? 'angle_control' : 'button_setting19')} value={`${percent}%`} onPress={() => page.choosePercent()} />
      )}
      {runsScene(func) && <ListRow title={t('button_setting11')} value={page.sceneName} onPress={() => page.chooseScene()} />}
      {takesLamps(func) && <ListRow title={t('bottom2')} value={namesOf(ofKind(job, LIGHT_TYPE), 'light_num')} onPress={() => page.chooseDevices('light')} />}
      {takesCurtains(func) && <ListRow title={t('bottom3')} value={namesOf(ofKind(job, CURTAIN_TYPE), 'curtain_num')} onPress={() => page.chooseDevices('curtain')} />}
      {func === BTN_FUNC_CUSTOM && <ListRow title={t('button_setting4')} value={namesOf(scenes, 'scenes')} onPress={() => page.chooseScene()} />}
      {controllerOf(job) && <ListRow title={t('scene_name')} value={track === NO_TRACK ? t('nothing') : trackName || String(track)} onPress={() => page.chooseTrack()} />}
      {loops.length > 0 && <ListRow title={t('loop_mode')} value={loops.find(({ key }) => key === job.loop)?.name ?? t('nothing')} onPress={() => page.chooseLoop()} />}
    </Section>
  );
}

export function JobDialogs({ page }: Part) {
  const { state: { dialog }, job } = page;
  const close = () => page.close();
  switch (dialog) {
    case undefined: return null;
    case 'press': return <Dialog message={t('remote_tips1')} onClose={close} onConfirm={() => page.askAgain()} />;
    case 'manual': return <Dialog message={t('switch_button_setting_tips1').trim()} onClose={close} closesOutside buttons={[{ name: t('close'), onPress: close }]} />;
    case 'help': return <Dialog message={t(job.func === BTN_FUNC_SCENE ? 'button_setting_scene_tips1' : 'loop_mode_tips')} onClose={close} closesOutside buttons={[{ name: t('close'), onPress: close }]} />;
    default: return <Dialog message={t(dialog === LIGHT_TYPE ? 'choose_device_over_tips6' : 'choose_device_over_tips5')} onClose={close} onConfirm={() => page.openDevices(dialog)} />;
  }
}
