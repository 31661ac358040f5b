import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { modelRows } from '../modelRows';

interface DynamicSceneModelParams {
  model: number;
  /** Is called once, however the page closes. */
  callback: (model: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    DynamicSceneModel: DynamicSceneModelParams;
  }
}

/** Chooses the pattern of a dynamic scene. */
export class DynamicSceneModel extends Screen<{ model: number }, DynamicSceneModelParams> {
  state = { model: this.params.model };

  choose(model: number): void {
    this.setState({ model });
    this.navigation.goBack();
  }

  protected override unmounted(): void {
    this.params.callback(this.state.model);
  }
}

const DynamicSceneModelView = ({ screen: page, state }: ViewProps<DynamicSceneModel>) => {
  const { t } = MessageCatalog;
  return (
    <Page scrolls title={t('mode')}>
      <Section>
        {modelRows.map(({ model, name, tips }) => (
          <ListRow key={model} title={t(name)} explanation={t(tips)} checked={model === state.model} isSingle onPress={() => page.choose(model)} />
        ))}
      </Section>
    </Page>
  );
};

export default screen(DynamicSceneModel, DynamicSceneModelView);
