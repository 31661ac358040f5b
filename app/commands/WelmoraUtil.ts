import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { controlAddress } from '../mesh/control/addressing';
import { showAsOn } from '../mesh/control/lamps';
import { builtInScene, lampVolume } from '../mesh/frames/musicLamp';
import { VENDOR_OP_WELMORA } from '../mesh/frames/operations';
import { QxBleApi } from '../mesh/QxBleApi';

/** The Welmora music lamp, which answers with `welmora_setting`. */

function send(operation: string, btAddr: string, frame: number[]): void {
  log(`WelmoraUtil${operation}:`, btAddr, frame);
  QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT_MASK_ALL, VENDOR_OP_WELMORA, frame);
}

export const WelmoraUtil = {
  startIngScene(btAddr: string, scene: number): void {
    send('startIngScene', btAddr, builtInScene.make({ scene, unused: 0 }));
    showAsOn([btAddr]);
  },
  setVolume: (btAddr: string, volume: number): void => send('setVolume', btAddr, lampVolume.set({ volume })),
  getVolume: (btAddr: string): void => send('getVolume', btAddr, lampVolume.get()),
};
