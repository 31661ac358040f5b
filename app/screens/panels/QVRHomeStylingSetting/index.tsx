import { Button } from '../../../components/Button';
import { Page } from '../../../components/Page';
import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { themeName, themes } from './themes';

interface QVRHomeStylingSettingParams {
  /** The panel's present theme, which may be missing from the list. */
  themeId: number;
  callback: (themeId: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    QVRHomeStylingSetting: QVRHomeStylingSettingParams;
  }
}

/** How the home page of a touch panel looks. */
class QVRHomeStylingSetting extends Screen<{ themeId: number }, QVRHomeStylingSettingParams> {
  state = { themeId: this.params.themeId };

  confirm(): void {
    this.params.callback(this.state.themeId);
    this.navigation.goBack();
  }
}

const choices = () => themes.map((_, value) => ({ value, name: themeName(value) }));

function QVRHomeStylingSettingView({ screen: page, state: { themeId } }: ViewProps<QVRHomeStylingSetting>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('styling')} scrolls foot={<Button title={t('modal_txt2')} onPress={() => page.confirm()} />}>
      <Choices choices={choices()} chosen={themeId} onChoose={chosen => page.setState({ themeId: chosen })} />
    </Page>
  );
}

export default screen(QVRHomeStylingSetting, QVRHomeStylingSettingView);
