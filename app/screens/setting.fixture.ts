import { AppGlobals } from '../core/AppGlobals';
import { feedback, hideToast } from '../core/feedback';
import type { Navigator, Screen } from '../core/Screen';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../mesh/control/fakeMesh';
import { VENDOR_OP_LUMENO, vendorOpcode } from '../mesh/frames/operations';
import { recordingNavigator } from './screen.fixture';
import type { DeviceParams } from './SettingScreen';

/** For tests with fake timers: opens the page of one device, which the test simulates. */
export async function openSetting<Page extends Screen<object, DeviceParams>, Params>(
  Subject: new (params: Params, navigation: Navigator) => Page, params: Omit<Params, 'btAddr' | 'controlId'>, globals: Partial<typeof AppGlobals> = {},
) {
  joinMesh([unit({})]);
  Object.assign(AppGlobals, { AUTHORITY: 'owner', JOIN_MESH: 1 }, globals);
  hideToast();
  const navigator = recordingNavigator();
  const page = new Subject({ btAddr: LAMP, controlId: LAMP, ...params } as Params, navigator);
  page.mount();
  const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
  await pass();
  return {
    page,
    pass,
    visited: navigator.visited,
    toast: () => feedback.get().toast?.text,
    /** The frames sent to the device since the last call. */
    frames: () => bridge.sent().map(call => call.at(-1)),
    async answer(data: number[], addr = LAMP_BYTES, operation: number = VENDOR_OP_LUMENO) {
      bridge.report('onVendorDataReceived', { opcode: vendorOpcode(operation), srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr, data });
      await pass();
    },
  };
}
