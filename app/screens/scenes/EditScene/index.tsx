import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ToggleRow } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ScenePictures } from '../ScenePictures';
import { EditScene } from './EditScene';

function EditSceneView({ screen: page, state }: ViewProps<EditScene>) {
  const { t } = MessageCatalog;
  const isOwnTheme = AppGlobals.IS_THEME_IMAGE_LOCAL;
  return (
    <Page
      title={t(page.isNew ? 'add_scene' : 'edit_scene')} scrolls
      foot={<Button title={t(page.isNew ? 'next_step' : 'modal_txt2')} isBusy={state.isSaving} onPress={() => void page.confirm()} />}
    >
      <Section>
        <FieldRow name={t('button_setting11')} placeholder={t('edit_name')} value={state.name} onChangeText={name => page.setState({ name })} />
        {isOwnTheme && <ListRow title={t('room')} value={page.roomName} onPress={() => page.chooseRoom()} />}
        {isOwnTheme && <ToggleRow name={t('whether_to_show_on_the_homepage')} isOn={state.quick} onChange={quick => page.setState({ quick })} />}
      </Section>
      <ScenePictures chosen={state.icon} onChoose={icon => page.setState({ icon })} />
    </Page>
  );
}

export default screen(EditScene, EditSceneView);
