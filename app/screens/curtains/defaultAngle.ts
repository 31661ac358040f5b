import { CurtainUtil } from '../../commands/CurtainUtil';
import { PowerActionUtil } from '../../commands/PowerActionUtil';
import { isDemo } from '../../core/conditions';
import { answerOf, confirm, keptInDemo } from '../../mesh/control/ask';
import { SLATS } from '../../mesh/devices/unitStates';
import { powerUpFrames } from '../../mesh/frames/powerUp';
import type { Access } from '../LiveSettings';
import { slatRange } from './product';

const FULL = 65535;
const IN_DEMO = 'slats';

interface Motor {
  btAddr: string;
  pid: number;
  cid: number;
}

/** In degrees. The first is the one that motors come with. */
export const offeredAngles = (motor: Motor): [usual: number, ...others: number[]] => (slatRange(motor) === 90 ? [0, 30, 90] : [90, 0, 180]);

/** How a motor turns its slats after opening or closing. Motors store this as the slats' power-up state. */
export function defaultAngle(motor: Motor): Access<{ degrees: number }> {
  const { btAddr } = motor;
  const range = slatRange(motor);
  const levelOf = ({ data }: { data: number[] }) => powerUpFrames.level.read(data)?.level;
  const question = () => PowerActionUtil.getPowerSetting(btAddr, SLATS);
  return {
    async read() {
      if (isDemo()) return keptInDemo<{ degrees: number }>(btAddr, IN_DEMO) ?? { degrees: offeredAngles(motor)[0] };
      return answerOf(btAddr, 'onPowerupStateChanged', question, reply => ({ degrees: Math.round(((levelOf(reply) ?? 0) * range) / FULL) }));
    },
    write(value) {
      const level = Math.trunc((FULL * value.degrees) / range);
      return confirm(btAddr, 'onPowerupStateChanged', () => {
        CurtainUtil.setCurtainAngle(btAddr, SLATS, level);
        question();
      }, reply => levelOf(reply) === level, IN_DEMO, value);
    },
  };
}
