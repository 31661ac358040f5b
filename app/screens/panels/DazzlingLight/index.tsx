import { SlideRow } from '../../../components/SlideRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { zoneColours } from '../../../mesh/frames/panels';
import { writableSetting } from '../../LiveSettings';
import { LightColours, LightColoursPage } from '../LightColours';

type Zones = typeof zoneColours.unset;

interface Params {
  btAddr: string;
  /** Gets the red, green and blue of all eight zones, as accepted by the panel. */
  callback?: (colours: number[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    DazzlingLight: Params;
  }
}

const ZONES = 8;
const channels = [['R', '#FF3B30'], ['G', '#34C759'], ['B', '#3B82FF']] as const;

/** The light around a panel: one colour for all its zones. */
export class DazzlingLight extends LightColours<Zones, Params> {
  protected access() {
    return writableSetting(this.params.btAddr, zoneColours);
  }

  protected override accepted({ colours }: Zones): void {
    this.params.callback?.(colours);
  }

  /** Changes one channel of the first zone's colour, and gives that colour to all zones. */
  setChannel({ colours }: Zones, channel: number, value: number): Promise<void> {
    const colour = colours.slice(0, channels.length);
    colour[channel] = value;
    return this.change({ unused: 0, colours: Array.from({ length: ZONES }, () => colour).flat() });
  }
}

const View = ({ screen: page }: ViewProps<DazzlingLight>) => (
  <LightColoursPage page={page} title={MessageCatalog.t('dazzling_light')}>
    {zones => channels.map(([name, colour], channel) => (
      <SlideRow
        key={name} name={name} icon="CONTROL_RGB_ICON" colour={colour} min={0} max={255} value={zones.colours[channel]}
        onRelease={value => void page.setChannel(zones, channel, value)}
      />
    ))}
  </LightColoursPage>
);

export default screen(DazzlingLight, View);
