import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ask, write } from '../../../mesh/control/ask';
import { keyColour } from '../../../mesh/frames/panels';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';

type KeyLight = 'orange' | 'white';

const colours: Record<KeyLight, number[]> = { orange: [0, 1], white: [1, 0] };
const names = Object.keys(colours) as KeyLight[];

interface Params {
  btAddr: string;
  /** Gets the name of the colour that the panel has accepted. */
  callback?: (colour: string) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SwitchBgColor: Params;
  }
}

/** The colour of a panel's key lights. */
export class SwitchBgColor extends SettingScreen<{ light: KeyLight }, Params> {
  protected async read() {
    const reported = await ask(this.btAddr, keyColour);
    return reported && { light: String(reported.colour) === String(colours.orange) ? 'orange' as const : 'white' as const };
  }

  protected write = ({ light }: { light: KeyLight }) => write(this.btAddr, keyColour, { colour: colours[light] });

  protected override accepted({ light }: { light: KeyLight }): void {
    this.params.callback?.(MessageCatalog.t(light));
  }
}

const View = ({ screen: page, state: { value } }: ViewProps<SwitchBgColor>) => (
  <SettingPage page={page} title={MessageCatalog.t('backlight_color')}>
    <Choices choices={names.map(light => ({ value: light, name: MessageCatalog.t(light) }))} chosen={value?.light} onChoose={light => page.change({ light })} />
  </SettingPage>
);

export default screen(SwitchBgColor, View);
