import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { HelpButton, helpButtonSpace } from '../../../components/HelpButton';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ToggleRow, ValueRow } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { Inert } from '../../../core/Inert';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { ButtonFace } from '../../panels/faces/ButtonFace';
import { functionName, hasPercent, namesOf, runsScene } from '../functions';
import { controllerOf, isSceneTarget, NO_TRACK, ofKind, takesCurtains, takesLamps } from './button';
import { SwitchButtonSetting } from './SwitchButtonSetting';

const { t } = MessageCatalog;
const { BTN_FUNC_CUSTOM, BTN_FUNC_CURTAIN_ANGLE, BTN_FUNC_SCENE, BTN_TYPE_CLOSED, BTN_TYPE_PULSED, LIGHT_TYPE, CURTAIN_TYPE } = AppGlobals;

const typeNames: Record<number, MessageKey | undefined> = { [BTN_TYPE_CLOSED]: 'type_key_tips2', [BTN_TYPE_PULSED]: 'type_key_tips1' };

type Part = { page: SwitchButtonSetting };

/** What the button is called and how it works, whatever it does. */
function OwnRows({ page }: Part) {
  const types = useObservable(page.keyTypes.types);
  const keys = useObservable(page.automatic.values).kept?.keys;
  const typeName = types && typeNames[types[page.place]];
  return (
    <Section>
      {page.isKestova ? (
        <ToggleRow name={t('automatic_control')} isOn={keys && keys[page.place] === 0} onChange={() => page.toggleAutomatic(keys!)} />
      ) : (
        <FieldRow name={t('name').trim()} value={page.name} placeholder={t('edit_name')} editable={!page.isPrinted} onChangeText={name => page.rename(name)} />
      )}
      {page.hasTypes && <ValueRow name={t('type_key')} value={types && (typeName ? t(typeName) : '')} onPress={() => page.chooseType()} />}
    </Section>
  );
}

/** What it does, and what goes with that. */
function JobRows({ page }: Part) {
  const { job, loops } = page;
  const { func, percent, track, trackName } = job;
  const scenes = job.targets.filter(isSceneTarget);
  return (
    <>
      <Section>
        <ListRow title={t('button_setting2')} value={func ? functionName(func) : t('please_select')} onPress={() => page.chooseFunction()} />
        {hasPercent(func) && (
          <ListRow title={t(func === BTN_FUNC_CURTAIN_ANGLE ? 'angle_control' : 'button_setting19')} value={`${percent}%`} onPress={() => page.choosePercent()} />
        )}
        {runsScene(func) && <ListRow title={t('button_setting11')} value={page.sceneName} onPress={() => page.chooseScene()} />}
        {takesLamps(func) && <ListRow title={t('bottom2')} value={namesOf(ofKind(job, LIGHT_TYPE), 'light_num')} onPress={() => page.chooseDevices('light')} />}
        {takesCurtains(func) && <ListRow title={t('bottom3')} value={namesOf(ofKind(job, CURTAIN_TYPE), 'curtain_num')} onPress={() => page.chooseDevices('curtain')} />}
        {func === BTN_FUNC_CUSTOM && <ListRow title={t('button_setting4')} value={namesOf(scenes, 'scenes')} onPress={() => page.chooseScene()} />}
        {controllerOf(job) && <ListRow title={t('scene_name')} value={track === NO_TRACK ? t('nothing') : trackName} onPress={() => page.chooseTrack()} />}
        {loops.length > 0 && <ListRow title={t('loop_mode')} value={loops.find(({ key }) => key === job.loop)?.name ?? t('nothing')} onPress={() => page.chooseLoop()} />}
      </Section>
      {page.hasPresses && (
        <Section>
          <ListRow title={t('click')} checked={job.isClick} onPress={() => page.press('isClick')} />
          <ListRow title={t('press_and_hold')} checked={job.isLongClick} onPress={() => page.press('isLongClick')} />
        </Section>
      )}
    </>
  );
}

function Dialogs({ page }: Part) {
  const { state: { dialog }, job } = page;
  const close = () => page.close();
  switch (dialog) {
    case undefined: return null;
    case 'press': return <Dialog message={t('remote_tips1')} onClose={close} onConfirm={() => page.askAgain()} />;
    case 'help': return <Dialog message={t(job.func === BTN_FUNC_SCENE ? 'button_setting_scene_tips1' : 'loop_mode_tips')} onClose={close} closesOutside buttons={[{ name: t('close'), onPress: close }]} />;
    default: return <Dialog message={t(dialog === LIGHT_TYPE ? 'choose_device_over_tips6' : 'choose_device_over_tips5')} onClose={close} onConfirm={() => page.openDevices(dialog)} />;
  }
}

function SwitchButtonSettingView({ screen: page, state: { button, names, isSaving } }: ViewProps<SwitchButtonSetting>) {
  const { pid, cid } = page.params;
  const keyCount = useObservable(page.automatic.values).kept?.keys.length;
  const foot = (
    <View style={styles.foot}>
      <Button kind="plain" title={t('modal_txt3')} onPress={() => page.navigation.goBack()} style={styles.button} />
      <Button title={t('modal_txt2')} isBusy={isSaving} onPress={() => void page.confirm()} style={styles.button} />
    </View>
  );
  return (
    <Page title={t('button_setting1')} onBack={() => page.navigation.goBack()} scrolls foot={foot}>
      <Inert when={isSaving}>
        <ButtonFace pid={Number(pid)} cid={Number(cid)} names={names ?? AppGlobals.SAVE_BUTTON_NAME} keyCount={keyCount} chosen={button} onPress={other => page.open(other)} />
        <OwnRows page={page} />
        <JobRows page={page} />
        {page.hasHelp && <View style={styles.help}><HelpButton onPress={() => page.setState({ dialog: 'help' })} /></View>}
      </Inert>
      <Dialogs page={page} />
    </Page>
  );
}

const styles = StyleSheet.create({
  foot: { flexDirection: 'row', gap: look.gap },
  button: { flex: 1 },
  help: { height: helpButtonSpace },
});

export default screen(SwitchButtonSetting, SwitchButtonSettingView);
