import { useState } from 'react';
import { Section } from '../../../components/Section';
import { TesmireUtil } from '../../../commands/TesmireUtil';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable, usePart } from '../../../core/observable';
import { BleUtil } from '../../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { DaylightDial } from './DaylightDial';
import type { Lamp } from './Lamp';
import { ProfessionalControls, type ProfessionalTab } from './ProfessionalControls';
import {
  BrightnessRow, ColourPoints, DeepRow, DemonstrationRow, DuvRow, HueRow, NineWhites, SaturationRow, SecondChannelRow, SixWhites, SwitchRow, Wheel, WhiteRow,
} from './rows';

interface LampControlsProps {
  lamp: Lamp;
  /** Shows all controls of a lamp with colour coordinates. */
  isProfessional: boolean;
  /** The programme that the lamp follows automatically, if it has any. */
  mode?: number;
  /** True on the lamp's own page, false where a light is chosen for later. */
  showsDeepest?: boolean;
}

const { isSunRiseSetLight, isTempDemo, isRGBW, isKorrant, isLumenoRuveriz191, isTempPoint, isTempDemo2, isTemRhythmic, isVerrow } = DeviceFunctionByPidCidUtil;
const { t } = MessageCatalog;

/** Everything that a lamp of this kind can be set to, and nothing else. */
export function LampControls({ lamp, isProfessional, mode, showsDeepest = false }: LampControlsProps) {
  const { product: { pid, cid }, isHsl, isCtl, isPellard } = useObservable(lamp.kind);
  const isDeep = usePart(lamp.light, ({ level, deepLevel }) => level === 1 || deepLevel === 0);
  /** Without saturation a new hue would be invisible, and the plain controls have no row to raise it. */
  const hasSaturation = usePart(lamp.light, ({ saturation }) => saturation > 0);
  /** Stays while the user looks at the plain controls. */
  const [tab, setTab] = useState<ProfessionalTab>('cct');
  const isUnit = !lamp.target.isGroup;
  const canShow = isUnit && lamp.use.sends;
  const is = (test: (pid: number, cid: number) => boolean) => test(pid, cid);
  const hasKelvin = isCtl && lamp.white.unit === 'K';
  const hasSteps = is(isKorrant) || is(isLumenoRuveriz191);
  return (
    <>
      <Section><SwitchRow lamp={lamp} /></Section>
      {isPellard && isProfessional ? <ProfessionalControls lamp={lamp} tab={tab} onTab={setTab} /> : (
        <>
          {isUnit && is(isSunRiseSetLight) ? (
            <Section>{canShow && <DemonstrationRow lamp={lamp} />}<DaylightDial lamp={lamp} /></Section>
          ) : (
            <Section>
              {canShow && is(isTempDemo) && <DemonstrationRow lamp={lamp} />}
              {isHsl && <Wheel lamp={lamp} />}
              {isHsl && <HueRow lamp={lamp} keepsSaturation={isPellard && hasSaturation} />}
            </Section>
          )}
          <Section>
            {isUnit && is(isRGBW) ? <SaturationRow lamp={lamp} name={t('white_light_brightness')} hint={t('saturation_tips1')} raw={BleUtil.qxPercent2Level} /> : isCtl && <WhiteRow lamp={lamp} />}
            {hasKelvin && is(isTempPoint) && <SixWhites lamp={lamp} />}
            {hasKelvin && is(isTempDemo2) && <NineWhites lamp={lamp} />}
            {isCtl && hasSteps && <DuvRow lamp={lamp} />}
            {isCtl && hasSteps && <ColourPoints lamp={lamp} />}
            <BrightnessRow lamp={lamp} />
            {is(isTemRhythmic) && mode === TesmireUtil.RHYTHMIC_MODE_MANUAL && <SecondChannelRow lamp={lamp} />}
            {showsDeepest && is(isVerrow) && isDeep && <DeepRow lamp={lamp} />}
          </Section>
        </>
      )}
    </>
  );
}
