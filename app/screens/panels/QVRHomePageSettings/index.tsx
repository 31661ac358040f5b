import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { ask, write } from '../../../mesh/control/ask';
import { type HomePage, homeTheme, NO_THEME } from '../../../mesh/frames/touchPanels';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';
import { themeName } from '../QVRHomeStylingSetting/themes';

declare module '../../../core/routes' {
  interface RouteParams {
    QVRHomePageSettings: { btAddr: string };
  }
}

/** The home page of a touch panel. */
export class QVRHomePageSettings extends SettingScreen<HomePage> {
  protected read = () => ask(this.btAddr, homeTheme);
  protected write = (page: HomePage) => write(this.btAddr, homeTheme, page);

  chooseTheme({ theme }: HomePage): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('QVRHomeStylingSetting', { themeId: theme, callback: chosen => this.change({ theme: chosen }) });
  }

  chooseScenes({ theme, scenes }: HomePage): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('QVRHomeSceneSetting', { themeId: theme, sceneData: scenes, callback: chosen => this.change({ scenes: chosen }) });
  }

  /** A panel without a theme drops its scenes, so the user has to choose one first. */
  override async save(): Promise<void> {
    const { value } = this.state;
    if (value?.theme !== NO_THEME || !value.scenes.length) return super.save();
    refuse('toast9');
    this.chooseTheme(value);
  }
}

function QVRHomePageSettingsView({ screen: page, state: { value } }: ViewProps<QVRHomePageSettings>) {
  const { t } = MessageCatalog;
  return (
    <SettingPage page={page} title={t('homepage_settings')} action="modal_txt2">
      <Section>
        <ValueRow name={t('styling')} value={value && themeName(value.theme)} onPress={() => page.chooseTheme(value!)} />
        <ValueRow name={t('home_scene')} value={value && value.scenes.length + t('scenes')} onPress={() => page.chooseScenes(value!)} />
      </Section>
    </SettingPage>
  );
}

export default screen(QVRHomePageSettings, QVRHomePageSettingsView);
