import { BlackBodyChart } from '../../../components/charts/BlackBodyChart';
import { CIE1931Chart, type HslColour } from '../../../components/charts/CIE1931Chart';
import { Section } from '../../../components/Section';
import { SegmentRow } from '../../../components/SegmentRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Lamp } from './Lamp';
import { BrightnessRow, ColourPoints, DuvRow, HueRow, SaturationRow, Wheel, WhiteRow } from './rows';

const { t } = MessageCatalog;
const FULL = 65535;

const tabs = [{ value: 'cct', name: 'cct' }, { value: 'hsl', name: 'hsl' }, { value: 'xyY', name: 'color_coordinates' }] as const;
export type ProfessionalTab = (typeof tabs)[number]['value'];

interface ProfessionalControlsProps {
  lamp: Lamp;
  tab: ProfessionalTab;
  onTab: (tab: ProfessionalTab) => void;
}

/** Sets a lamp with colour coordinates: by its white, by hue and saturation, or by the coordinates themselves. */
export function ProfessionalControls({ lamp, tab, onTab }: ProfessionalControlsProps) {
  return (
    <>
      <Section><SegmentRow choices={tabs.map(({ value, name }) => ({ value, name: t(name) }))} chosen={tab} onChoose={onTab} /></Section>
      {tab === 'cct' && (
        <Section>
          <WhiteChart lamp={lamp} />
          <WhiteRow lamp={lamp} />
          <ColourPoints lamp={lamp} />
          <DuvRow lamp={lamp} />
          <BrightnessRow lamp={lamp} />
        </Section>
      )}
      {tab === 'hsl' && (
        <Section>
          <Wheel lamp={lamp} />
          <HueRow lamp={lamp} name={`${t('color_adjust')} (H)`} keepsSaturation />
          <SaturationRow lamp={lamp} name={`${t('saturation_adjustment')} (S)`} />
          <BrightnessRow lamp={lamp} name={`${t('brightness_adjust')} (L)`} />
        </Section>
      )}
      {tab === 'xyY' && <Section><CoordinatesChart lamp={lamp} /></Section>}
    </>
  );
}

function WhiteChart({ lamp }: { lamp: Lamp }) {
  const { temperature } = useObservable(lamp.light);
  const { min, max, shown } = lamp.white;
  return (
    <BlackBodyChart
      name={t('cct')} kelvin={shown(temperature)} min={min} max={max}
      onMove={kelvin => lamp.setTemperature(kelvin, 0)} onRelease={kelvin => lamp.setTemperature(kelvin, 1)}
    />
  );
}

/** The lightness of the chosen colour becomes the lamp's brightness. */
function CoordinatesChart({ lamp }: { lamp: Lamp }) {
  const { hue, saturation, level } = useObservable(lamp.light);
  const chosen = useObservable(lamp.byCoordinates);
  const set = (colour: HslColour, type: 0 | 1) => {
    lamp.byCoordinates.set(colour);
    lamp.setColour({ hue: colour.h, saturation: colour.s }, type, colour.l);
  };
  // The marker stays on the chosen colour while the lamp has its hue, its saturation and, as brightness, its lightness.
  const isShown = chosen && Math.trunc(chosen.h) === hue && Math.trunc(chosen.s) === saturation && BleUtil.qxLevel2Percent(chosen.l) === level;
  return (
    <CIE1931Chart
      name={t('color_coordinates')} colour={isShown ? chosen : { h: hue, s: FULL, l: FULL - saturation / 2 }}
      onMove={colour => set(colour, 0)} onRelease={colour => set(colour, 1)}
    />
  );
}
