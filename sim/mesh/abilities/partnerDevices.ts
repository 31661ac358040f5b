import { gatewayServer } from '../../../app/mesh/frames/gateways';
import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import {
  kestovaKeys, korrantLux, korrantSceneMode, panelLocation, panelRestart, rhythmicMode, tesmireMode,
} from '../../../app/mesh/frames/partnerDevices';
import type { Behaviour } from '../commands';
import { keeps, unitKeeps } from './settings';

const LUX = { unused: 0, lux: 320 };

/** Modes of partner lamps. Only the app's catalogue knows which lamp has which. */
export const partnerLamp: Behaviour = {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      unitKeeps('tesmireMode', tesmireMode, { mode: 0 }),
      unitKeeps('rhythmicMode', rhythmicMode, { mode: 0 }),
      keeps('lux', korrantLux, LUX, () => LUX),
      (_device, data, unit) => {
        const written = korrantSceneMode.read(data);
        if (!written) return undefined;
        unit.keep('sceneMode', written.mode);
        unit.turn(true);
        return [];
      },
    ],
  },
};

export const partnerPanel: Behaviour = {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      keeps('keys', kestovaKeys, ({ state }) => ({ keys: new Array<number>(state.buttonCount).fill(0) })),
      // The token itself is not stored.
      keeps('server', gatewayServer, { isMissing: 1 }, () => ({ isMissing: 0 })),
      (device, data) => {
        const location = panelLocation.read(data);
        if (location) device.state.settings.location = location;
        return location && [];
      },
      (_device, data) => panelRestart.read(data) && [],
    ],
  },
};
