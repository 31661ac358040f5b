import { Button } from '../../../components/Button';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { ScenePictures } from '../ScenePictures';

interface SceneIconParams {
  icon: number;
  /** Is called once, however the page closes. */
  callback: (icon: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SceneIcon: SceneIconParams;
  }
}

/** Chooses the icon of a dynamic scene. */
export class SceneIcon extends Screen<{ icon: number }, SceneIconParams> {
  state = { icon: this.params.icon };

  protected override unmounted(): void {
    this.params.callback(this.state.icon);
  }
}

const SceneIconView = ({ screen: page, state: { icon } }: ViewProps<SceneIcon>) => {
  const { t } = MessageCatalog;
  const close = () => page.navigation.goBack();
  return (
    <Page scrolls title={t('dynamic_scene_icon')} foot={<Button title={t('modal_txt2')} onPress={close} />}>
      <ScenePictures chosen={icon} onChoose={chosen => page.setState({ icon: chosen })} />
    </Page>
  );
};

export default screen(SceneIcon, SceneIconView);
