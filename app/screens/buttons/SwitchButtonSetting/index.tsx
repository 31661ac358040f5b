import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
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
import { JobDialogs, JobRows } from './JobRows';
import { SwitchButtonSetting } from './SwitchButtonSetting';

const { t } = MessageCatalog;
const { BTN_TYPE_CLOSED, BTN_TYPE_PULSED } = AppGlobals;

const typeNames: Record<number, MessageKey | undefined> = { [BTN_TYPE_CLOSED]: 'type_key_tips2', [BTN_TYPE_PULSED]: 'type_key_tips1' };

type Part = { page: SwitchButtonSetting };

/** Rows for the button's name and type, which don't depend on its function. */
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

function SwitchButtonSettingView({ screen: page, state: { button, names, isSaving } }: ViewProps<SwitchButtonSetting>) {
  const { job, params: { pid, cid } } = page;
  const keyCount = useObservable(page.automatic.values).kept?.keys.length;
  const foot = (
    <View style={styles.foot}>
      <Button kind="plain" title={t('modal_txt3')} onPress={() => page.navigation.goBack()} style={styles.button} />
      <Button title={t('modal_txt2')} isBusy={isSaving} onPress={() => void page.confirm()} style={styles.button} />
    </View>
  );
  return (
    <Page title={t('button_setting1')} scrolls foot={foot}>
      <Inert when={isSaving}>
        <ButtonFace pid={Number(pid)} cid={Number(cid)} names={names ?? AppGlobals.SAVE_BUTTON_NAME} keyCount={keyCount} chosen={button} onPress={other => page.open(other)} />
        <OwnRows page={page} />
        <JobRows page={page} />
        {page.hasPresses && (
          <Section>
            <ListRow title={t('click')} checked={job.isClick} onPress={() => page.press('isClick')} />
            <ListRow title={t('press_and_hold')} checked={job.isLongClick} onPress={() => page.press('isLongClick')} />
          </Section>
        )}
        {page.hasHelp && <View style={styles.help}><HelpButton onPress={() => page.show('help')} /></View>}
      </Inert>
      <JobDialogs page={page} />
    </Page>
  );
}

const styles = StyleSheet.create({
  foot: { flexDirection: 'row', gap: look.gap },
  button: { flex: 1 },
  help: { height: helpButtonSpace },
});

export default screen(SwitchButtonSetting, SwitchButtonSettingView);
