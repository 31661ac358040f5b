import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import { childLock, controllerVersion, keyColour, keyTypes, lockHours, twoColours, zoneColours } from '../../../app/mesh/frames/panels';
import type { Behaviour } from '../commands';
import { keeps, tells } from './settings';

const VERSION = '1.4.2';
const ORANGE = [0, 1];

/** Lock, colours and types of the keys. */
export const panelKeys: Behaviour = {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      keeps('lock', childLock, { value: 0 }),
      keeps('lockHours', lockHours, { startHour: 0, startMinute: 0, endHour: 0, endMinute: 0 }),
      keeps('keyColour', keyColour, { colour: ORANGE }),
      keeps('zoneColours', zoneColours, { unused: 0, colours: new Array<number>(24).fill(255) }),
      keeps('twoColours', twoColours, { colours: new Array<number>(6).fill(255) }),
      keeps('keyTypes', keyTypes, ({ state }) => ({ types: new Array<number>(state.buttonCount).fill(0) })),
      tells(controllerVersion, ({ firmware: { controller = VERSION } }) => ({ text: [...Buffer.from(controller)] })),
    ],
  },
};
