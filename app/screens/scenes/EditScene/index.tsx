import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { Icon } from '../../../components/Icon';
import { look, panel, theme } from '../../../components/look';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ToggleRow } from '../../../components/SettingRows';
import { Touchable } from '../../../components/Touchable';
import { AppGlobals } from '../../../core/AppGlobals';
import { iconLists } from '../../../core/iconFiles';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { EditScene } from './EditScene';

/** The last two pictures are those of all on and all off. */
const PICTURES = 12;

function EditSceneView({ screen: page, state }: ViewProps<EditScene>) {
  const { t } = MessageCatalog;
  const isOwnTheme = AppGlobals.IS_THEME_IMAGE_LOCAL;
  return (
    <Page
      title={t(page.isNew ? 'add_scene' : 'edit_scene')} onBack={() => page.navigation.goBack()} scrolls
      foot={<Button title={t(page.isNew ? 'next_step' : 'modal_txt2')} isBusy={state.isSaving} onPress={() => void page.confirm()} />}
    >
      <Section>
        <FieldRow name={t('button_setting11')} placeholder={t('edit_name')} value={state.name} onChangeText={name => page.setState({ name })} />
        {isOwnTheme && <ListRow title={t('room')} value={page.roomName} onPress={() => page.chooseRoom()} />}
        {isOwnTheme && <ToggleRow name={t('whether_to_show_on_the_homepage')} isOn={state.quick} onChange={quick => page.setState({ quick })} />}
      </Section>
      <Section title={t('scene_icon')}>
        <View role="radiogroup" aria-label={t('scene_icon')} style={styles.pictures}>
          {Array.from({ length: PICTURES }, (_, icon) => {
            const isChosen = icon === state.icon;
            return (
              <View key={icon} style={styles.cell}>
                <Touchable
                  role="radio" name={`${t('scene_icon')} ${icon + 1}`} checked={isChosen} onPress={() => page.setState({ icon })}
                  style={[styles.picture, panel(), isChosen && { borderColor: theme().text.prompt }]}
                >
                  <Icon name={(isChosen ? iconLists.EDIT_SCENE_ICON_PRE : iconLists.EDIT_SCENE_ICON_NOR)[icon]} size={30} />
                </Touchable>
              </View>
            );
          })}
        </View>
      </Section>
    </Page>
  );
}

export default screen(EditScene, EditSceneView);

const styles = StyleSheet.create({
  pictures: { flexDirection: 'row', flexWrap: 'wrap', padding: look.gap / 2 },
  cell: { width: '25%', padding: look.gap / 2 },
  picture: { height: 64, borderRadius: look.radius, alignItems: 'center', justifyContent: 'center' },
});
