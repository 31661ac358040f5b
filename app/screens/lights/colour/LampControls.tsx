import type { ReactNode } from 'react';
import { Section } from '../../../components/Section';
import { ToggleRow } from '../../../components/SettingRows';
import { TesmireUtil } from '../../../commands/TesmireUtil';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { DaylightDial } from './DaylightDial';
import type { Lamp } from './Lamp';
import { ProfessionalControls } from './ProfessionalControls';
import {
  BrightnessRow, ColourPoints, DeepRow, DemonstrationRow, DuvRow, HueRow, NineWhites, SaturationRow, SecondChannelRow, SixWhites, Wheel, WhiteRow,
} from './rows';

interface LampControlsProps {
  lamp: Lamp;
  /** All that a lamp with colour coordinates can do. */
  isProfessional: boolean;
  /** Of lamps that run one by themselves. */
  mode?: number;
  /** Whether the page is the lamp's own, and no choice of a value for later. */
  showsDeepest?: boolean;
}

const { isSunRiseSetLight, isTempDemo, isRGBW, isKorrant, isLumenoRuveriz191, isTempPoint, isTempDemo2, isTemRhythmic, isVerrow } = DeviceFunctionByPidCidUtil;
const { t } = MessageCatalog;

/** Everything that a lamp of this kind can be set to, and nothing else. */
export function LampControls({ lamp, isProfessional, mode, showsDeepest = false }: LampControlsProps) {
  const { light, product: { pid, cid }, isHsl, isCtl, isPellard } = useObservable(lamp.state);
  const isUnit = !lamp.target.isGroup;
  const is = (test: (pid: number, cid: number) => boolean) => test(pid, cid);
  const hasSteps = is(isKorrant) || is(isLumenoRuveriz191);
  return (
    <>
      <Section><ToggleRow name={t('on_off')} isOn={light.onOff} onChange={() => lamp.toggle()} /></Section>
      {isPellard && isProfessional ? <ProfessionalControls lamp={lamp} /> : (
        <>
          {isUnit && is(isSunRiseSetLight) ? (
            <Section><DemonstrationRow lamp={lamp} /><DaylightDial lamp={lamp} /></Section>
          ) : (
            <Section>
              {isUnit && is(isTempDemo) && <DemonstrationRow lamp={lamp} />}
              {isHsl && <Wheel lamp={lamp} />}
              {isHsl && <HueRow lamp={lamp} />}
            </Section>
          )}
          <Section>
            {isUnit && is(isRGBW) ? <SaturationRow lamp={lamp} name={t('white_light_brightness')} hint={t('saturation_tips1')} /> : isCtl && whites()}
            {isCtl && hasSteps && <DuvRow lamp={lamp} />}
            {isCtl && hasSteps && <ColourPoints lamp={lamp} />}
            <BrightnessRow lamp={lamp} />
            {is(isTemRhythmic) && mode === TesmireUtil.RHYTHMIC_MODE_MANUAL && <SecondChannelRow lamp={lamp} />}
            {showsDeepest && is(isVerrow) && light.level === 1 && <DeepRow lamp={lamp} />}
          </Section>
        </>
      )}
    </>
  );

  function whites(): ReactNode {
    if (is(isTempDemo2)) return <NineWhites lamp={lamp} />;
    return is(isTempPoint) ? [<WhiteRow key="row" lamp={lamp} />, <SixWhites key="chips" lamp={lamp} />] : <WhiteRow lamp={lamp} />;
  }
}
