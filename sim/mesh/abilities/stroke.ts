import { RollerStroke, rollerStroke, slatCalibration, SLATS_UP, slatTurn, strokeReset } from '../../../app/mesh/frames/curtains';
import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import type { Behaviour } from '../commands';
import type { Device } from '../Device';
import { keeps } from './settings';

/** What a curtain motor has been taught: the level at each end, and the angle of its slats. */
interface Taught {
  upperEnd?: number;
  lowerEnd?: number;
  slatDegrees: number;
}

export const taught = ({ state }: Device): Taught => (state.settings.taught ??= { slatDegrees: 0 }) as Taught;

type Step = (device: Device) => void;

const moveTo = (level: number): Step => device => device.units[0].show({ level });
const forget: Step = device => {
  device.state.settings.taught = { slatDegrees: 0 };
};

const steps: [number[], Step][] = [
  [RollerStroke.OPEN, moveTo(65535)],
  [RollerStroke.CLOSE, moveTo(0)],
  [RollerStroke.STOP, () => {}],
  [RollerStroke.DELETE, forget],
  [RollerStroke.SET_UPPER_END, device => Object.assign(taught(device), { upperEnd: device.units[0].state.level })],
  [RollerStroke.SET_LOWER_END, device => Object.assign(taught(device), { lowerEnd: device.units[0].state.level })],
];

export const stroke: Behaviour = {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      (device, data) => {
        if (data[0] !== strokeReset.set()[0]) return undefined;
        forget(device);
        return strokeReset.answer();
      },
      (device, data) => {
        const reported = rollerStroke.read(data);
        steps.find(([action]) => String(action) === String(reported?.action))?.[1](device);
        return reported && [];
      },
      (device, data) => {
        const turned = slatTurn.read(data);
        if (turned) taught(device).slatDegrees += turned.direction === SLATS_UP ? turned.degrees : -turned.degrees;
        return turned && [];
      },
      keeps('slatCalibration', slatCalibration, { value: 90 }),
    ],
  },
};
