import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { screen, Screen, type ViewProps } from '../../../core/Screen';

/** The index of a name is the number that scenes store. */
const modes = {
  korrantSceneMode: [
    'default', 'korrant_scene1', 'korrant_scene2', 'korrant_scene3', 'korrant_scene4',
    'korrant_scene5', 'korrant_scene6', 'korrant_scene7', 'korrant_scene8', 'korrant_scene9',
  ],
} satisfies Record<string, readonly MessageKey[]>;

interface Params {
  title: string;
  mode: number | string;
  type: keyof typeof modes;
  /** Gets the chosen one once the user has confirmed; 0 where none is marked. */
  callback: (mode: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SelectSceneMode: Params;
  }
}

/** Chooses which of its own scenes a partner's lamp plays in a scene. */
export class SelectSceneMode extends Screen<{ chosen: number }, Params> {
  state = { chosen: Number(this.params.mode) };
  readonly names = modes[this.params.type];

  done(): void {
    const { chosen } = this.state;
    this.params.callback(chosen in this.names ? chosen : 0);
    this.navigation.goBack();
  }
}

function SelectSceneModeView({ screen: page, state: { chosen } }: ViewProps<SelectSceneMode>) {
  const { t } = MessageCatalog;
  return (
    <Page title={page.params.title} scrolls foot={<Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
      <Section>
        {page.names.map((name, mode) => (
          <ListRow key={name} title={t(name)} checked={mode === chosen} isSingle onPress={() => page.setState({ chosen: mode })} />
        ))}
      </Section>
    </Page>
  );
}

export default screen(SelectSceneMode, SelectSceneModeView);
