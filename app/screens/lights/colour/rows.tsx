import { useState } from 'react';
import { KORRANT_CCT_TABLE } from '../../../components/CCTSlide/scale';
import { xyz2RgbHex } from '../../../components/CIE1931/CIE1931Util';
import { ColourWheel } from '../../../components/ColourWheel';
import { Glow } from '../../../components/Glow';
import { ToggleRow } from '../../../components/SettingRows';
import { SlideRow } from '../../../components/SlideRow';
import { LightUtil } from '../../../commands/LightUtil';
import { requireMesh } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { BleUtil } from '../../../mesh/BleUtil';
import { pellardLimits } from '../../../mesh/devices/whites';
import { Chips } from './Chips';
import type { Lamp } from './Lamp';
import { pointsAt } from './points';

/** Rows that set a lamp. Each subscribes to the lamp separately. */

const FULL = 65535;
const { t } = MessageCatalog;
const DRAGGING = 0;
const RELEASED = 1;

/** The lamp's light glows behind the row. */
export function SwitchRow({ lamp }: { lamp: Lamp }) {
  const { onOff, level } = useObservable(lamp.light);
  const { colour } = lamp;
  return (
    <Glow isLit={onOff} level={level} colours={colour ? [colour] : undefined}>
      <ToggleRow name={t('on_off')} isOn={onOff} onChange={() => lamp.toggle()} />
    </Glow>
  );
}

export function Wheel({ lamp }: { lamp: Lamp }) {
  const { hue, saturation } = useObservable(lamp.light);
  return (
    <ColourWheel
      name={t('color_adjust')} hue={hue} saturation={saturation} isHueOnly={lamp.use.isHueOnly}
      onChange={colour => lamp.setColour(colour, DRAGGING)} onRelease={colour => lamp.setColour(colour, RELEASED)}
    />
  );
}

/** Without `keepsSaturation`, choosing a hue sets full saturation. */
export function HueRow({ lamp, name = 'RGB', keepsSaturation = false }: { lamp: Lamp; name?: string; keepsSaturation?: boolean }) {
  const { hue, saturation } = useObservable(lamp.light);
  const set = (degrees: number, type: 0 | 1) => lamp.setColour({ hue: (FULL * degrees) / 360, saturation: keepsSaturation ? saturation : FULL }, type);
  return (
    <SlideRow
      name={name} of="hue" unit="°" hint={t('hue_tips1')} min={0} max={360} value={Math.round((hue / FULL) * 360)}
      onMove={degrees => set(degrees, DRAGGING)} onRelease={degrees => set(degrees, RELEASED)}
    />
  );
}

/** Lamps with a separate white channel take its brightness in place of the saturation. */
export function SaturationRow({ lamp, name, hint, raw = BleUtil.percentToLevel }: { lamp: Lamp; name: string; hint?: string; raw?: (percent: number) => number }) {
  const { hue, saturation } = useObservable(lamp.light);
  const set = (percent: number, type: 0 | 1) => lamp.setColour({ hue, saturation: raw(percent) }, type);
  return !lamp.use.isHueOnly && (
    <SlideRow
      name={name} unit="%" hint={hint} min={0} max={100} value={Math.round(BleUtil.level2Percent(saturation))}
      onMove={percent => set(percent, DRAGGING)} onRelease={percent => set(percent, RELEASED)}
    />
  );
}

export function BrightnessRow({ lamp, name = t('brightness_adjust') }: { lamp: Lamp; name?: string }) {
  const { level } = useObservable(lamp.light);
  return (
    <SlideRow
      name={name} unit="%" hint={t('level_tips1')} min={0} max={100} value={level}
      onMove={percent => lamp.setLevel(percent, DRAGGING)} onRelease={percent => lamp.setLevel(percent, RELEASED)}
    />
  );
}

export function WhiteRow({ lamp }: { lamp: Lamp }) {
  const { temperature } = useObservable(lamp.light);
  const { isPellard } = useObservable(lamp.kind);
  const { unit, min, max, step, shown } = lamp.white;
  const value = shown(temperature);
  return (
    <SlideRow
      name={t('temperature_adjust')} of="temperature" min={min} max={max} step={step} value={value} hint={`${t('temperature_tips1')}(${min}-${max})`}
      {...(unit === 'step' ? { unit: '', text: `${KORRANT_CCT_TABLE[value]}K` } : { unit })}
      {...(isPellard && { isMirrored: true, limits: pellardLimits })}
      onMove={white => lamp.setTemperature(white, DRAGGING)} onRelease={white => lamp.setTemperature(white, RELEASED)}
    />
  );
}

const presets = (kelvins: readonly number[]) => function Presets({ lamp }: { lamp: Lamp }) {
  const { temperature } = useObservable(lamp.light);
  const now = lamp.white.shown(temperature);
  return <Chips chips={kelvins.map(kelvin => ({ name: `${kelvin}K`, isChosen: kelvin === now, onPress: () => lamp.setTemperature(kelvin, RELEASED) }))} />;
};

export const SixWhites = presets([2700, 3000, 3500, 4000, 5000, 6500]);
export const NineWhites = presets([1800, 2200, 2700, 3000, 3500, 4000, 5000, 5700, 6500]);

/** Moves the white slightly off the black-body line. */
export function DuvRow({ lamp }: { lamp: Lamp }) {
  const { distance } = useObservable(lamp.light);
  const { min, max, step, shown, names } = lamp.white.duv!;
  const value = shown(distance);
  const text = names?.[value - min] ?? (value ? (value / 10_000).toFixed(4) : '0');
  return (
    <SlideRow
      name={t('duv')} of="distance" min={min} max={max} step={step} value={value} text={text}
      onMove={duv => lamp.setDeltaUv(duv, DRAGGING)} onRelease={duv => lamp.setDeltaUv(duv, RELEASED)}
    />
  );
}

/** Chips for the named steps of the Duv, or for the factory colour points of the current white. */
export function ColourPoints({ lamp }: { lamp: Lamp }) {
  const { temperature, deltaUv } = useObservable(lamp.light);
  const { shown, raw, duv } = lamp.white;
  const kelvin = shown(temperature);
  const steps = duv?.names?.map((name, index) => {
    const step = duv.min + index;
    return { name, isChosen: step === duv.shown(deltaUv), onPress: () => requireMesh() && lamp.setDeltaUv(step, RELEASED) };
  });
  const points = () => pointsAt(kelvin).map(({ number, x, y, code }) => ({
    name: String(number), colour: xyz2RgbHex(x, y), isChosen: code === deltaUv, onPress: () => requireMesh() && lamp.setWhite(raw(kelvin), code, RELEASED),
  }));
  const chips = steps ?? points();
  return chips.length ? <Chips title={t('color_point')} chips={chips} /> : null;
}

/** Plays the lamp's own demonstration. It ends by itself. */
export function DemonstrationRow({ lamp }: { lamp: Lamp }) {
  const [isOn, setIsOn] = useState(false);
  const change = (isWanted: boolean) => {
    const { target, white: { min, max } } = lamp;
    const { pid, cid } = lamp.kind.get().product;
    if (isWanted && !target.isGroup) LightUtil.startSunRiseSetLight(target.controlId, pid, cid, min, max);
    setIsOn(isWanted);
  };
  return <ToggleRow name={t('temperature_demo')} isOn={isOn} onChange={change} />;
}

/** Light of 480 nm, that keeps people awake. */
export function SecondChannelRow({ lamp }: { lamp: Lamp }) {
  const { level1 } = useObservable(lamp.light);
  return <SlideRow name="480nm" unit="%" min={0} max={100} value={level1} onMove={level => lamp.setLevel1(level, DRAGGING)} onRelease={level => lamp.setLevel1(level, RELEASED)} />;
}

/** The lowest percent in a hundred steps. */
export function DeepRow({ lamp }: { lamp: Lamp }) {
  const { deepLevel } = useObservable(lamp.light);
  return (
    <SlideRow
      name={t('deep_dimming')} min={0} max={100} value={deepLevel} text={String(deepLevel)}
      onMove={step => lamp.setDeepLevel(step, DRAGGING)} onRelease={step => lamp.setDeepLevel(step, RELEASED)}
    />
  );
}
