import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, Screen, type ViewProps } from '../../../core/Screen';
import { lampModes } from '../colour/lampModes';

interface Params {
  /** Undefined until the lamp has reported it. */
  mode: number | string | undefined;
  isGroup: boolean;
  /** The group's id, or the device's address. */
  controlId: number | string;
  index: number;
  pid: number;
  cid: number;
  /** Gets the mode that is marked when the page closes, whether or not it was sent. */
  callback: (mode: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    TesmireMode: Params;
  }
}

interface State {
  chosen: number | undefined;
}

/** Chooses the programme that a lamp, or a group of them, follows automatically. */
export class TesmireMode extends Screen<State, Params> {
  state: State = { chosen: this.params.mode === undefined ? undefined : Number(this.params.mode) };
  readonly modes = lampModes(this.params);

  done(): void {
    const { isGroup, controlId, index } = this.params;
    const { chosen } = this.state;
    if (chosen !== undefined) {
      if (isGroup) this.modes?.setGroup(controlId, chosen);
      else this.modes?.set(String(controlId), index, chosen);
    }
    this.navigation.goBack();
  }

  protected override unmounted(): void {
    const { chosen } = this.state;
    if (chosen !== undefined) this.params.callback(chosen);
  }
}

function TesmireModeView({ screen: page, state: { chosen } }: ViewProps<TesmireMode>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('mode')} scrolls
      foot={<Button title={t('add_home_txt1')} disabled={chosen === undefined} onPress={() => page.done()} />}
    >
      <Section>
        {page.modes?.names.map((name, mode) => (
          <ListRow key={name} title={name} checked={mode === chosen} isSingle onPress={() => page.setState({ chosen: mode })} />
        ))}
      </Section>
    </Page>
  );
}

export default screen(TesmireMode, TesmireModeView);
