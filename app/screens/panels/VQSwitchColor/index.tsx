import { SlideRow } from '../../../components/SlideRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask, write } from '../../../mesh/control/ask';
import { twoColours } from '../../../mesh/frames/panels';
import { LightColours, LightColoursPage } from '../LightColours';

interface Lights {
  /** In whole degrees: of the buttons, then of the backlight. */
  hues: number[];
  /** Red, green and blue of each. A light that nobody touches keeps its own, white included. */
  colours: number[];
}

const FULL = 65535;
const rows = ['button_rgb', 'backlight_color'] as const;

function colourOf(degrees: number): number[] {
  const { r, g, b } = BleUtil.hslToRgbValue((degrees / 360) * FULL, FULL, FULL / 2);
  return [r, g, b];
}

const parts = (colours: number[]) => rows.map((_, light) => colours.slice(3 * light, 3 * light + 3));

declare module '../../../core/routes' {
  interface RouteParams {
    VQSwitchColor: { btAddr: string };
  }
}

/** A panel whose buttons and backlight have a colour each. */
export class VQSwitchColor extends LightColours<Lights> {
  protected access() {
    const { btAddr } = this.params;
    return {
      async read(): Promise<Lights | undefined> {
        const reported = await ask(btAddr, twoColours);
        return reported && { colours: reported.colours, hues: parts(reported.colours).map(([r, g, b]) => BleUtil.rgbToHsl(r, g, b)) };
      },
      write: ({ colours }: Lights) => write(btAddr, twoColours, { colours }),
    };
  }

  setHue({ hues, colours }: Lights, light: number, degrees: number): Promise<void> {
    return this.change({
      hues: hues.map((hue, other) => (other === light ? degrees : hue)),
      colours: parts(colours).flatMap((colour, other) => (other === light ? colourOf(degrees) : colour)),
    });
  }
}

const View = ({ screen: page }: ViewProps<VQSwitchColor>) => (
  <LightColoursPage page={page} title={MessageCatalog.t('indicator_led_on_off')}>
    {lights => rows.map((name, light) => (
      <SlideRow
        key={name} name={MessageCatalog.t(name)} of="hue" unit="°" min={0} max={360} value={lights.hues[light]}
        onRelease={degrees => void page.setHue(lights, light, degrees)}
      />
    ))}
  </LightColoursPage>
);

export default screen(VQSwitchColor, View);
