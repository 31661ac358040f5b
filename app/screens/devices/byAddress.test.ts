import { feedback, hideToast } from '../../core/feedback';
import type { Screen } from '../../core/Screen';
import { bridge, joinMesh } from '../../mesh/control/fakeMesh';
import { recordingNavigator } from '../screen.fixture';
import { ResetDevice } from './ResetDevice/ResetDevice';
import { currentOf, dutyOf, STNFCSetting } from './STNFCSetting/STNFCSetting';

const toast = () => feedback.get().toast?.text;

function open<Page extends Screen<object>>(page: Page): Page {
  joinMesh([]);
  page.mount();
  bridge.sent();
  hideToast();
  return page;
}

describe('a device that is reset by its address', () => {
  const openReset = () => open(new ResetDevice(undefined as never, recordingNavigator()));

  test.each([
    ['aa:bb:cc:dd:ee:ff', 'AA:BB:CC:DD:EE:FF', undefined],
    ['AABBCCDDEEFF', 'AA:BB:CC:DD:EE:FF', undefined],
    ['AABBCCDDEEF', undefined, 'Please enter the correct Bluetooth address'],
    ['AABBCCDDEEFG', undefined, 'Please enter the correct Bluetooth address'],
    ['', undefined, 'Please enter the correct Bluetooth address'],
  ])('"%s" is taken as %s, typed or scanned', (text, btAddr, refusal) => {
    const page = openReset();
    page.setState({ typed: text });
    page.ask();
    expect([page.state.btAddr, toast()]).toEqual([btAddr, refusal]);
    page.close();
    bridge.report('onScanData', text);
    expect(page.state.btAddr).toBe(btAddr);
    page.unmount();
    expect(bridge.sent()).toEqual([]);
  });

  test('the phone leaves the mesh for it, and joins again once the page closes', () => {
    jest.useFakeTimers();
    const page = openReset();
    for (const typed of ['AABBCCDDEEFF', '112233445566']) {
      page.setState({ typed });
      page.ask();
      page.reset();
    }
    page.unmount();
    jest.advanceTimersByTime(2000);
    jest.useRealTimers();
    expect(bridge.sent()).toEqual([
      ['exitNet'], ['resetDevice', [0xff, 0xee, 0xdd, 0xcc, 0xbb, 0xaa]], ['exitNet'], ['resetDevice', [0x66, 0x55, 0x44, 0x33, 0x22, 0x11]],
      ['joinNet'], ['stopAdvertise'],
    ]);
  });
});

describe('the current in the NFC tag of a driver', () => {
  test.each([[300, 29], [500, 48], [750, 72], [1000, 96], [1037, 100], [1047, 100], [1050, 100]])('%i mA are a duty of %i', (current, duty) => {
    expect(dutyOf(current)).toBe(duty);
  });

  test.each([[28, 300], [29, 300], [30, 310], [48, 500], [72, 750], [99, 1030], [100, 1050], [101, 300]])('a duty of %i is shown as %i mA', (duty, current) => {
    expect(currentOf(duty)).toBe(current);
  });

  test('is read and written while the phone waits for the tag, and no longer than the page is open', () => {
    const page = open(new STNFCSetting(undefined as never, recordingNavigator()));
    page.read();
    bridge.report('onTagDiscoveryCompleted', { status: 0, error: '' });
    expect(page.state.waitsTo).toBe('read');
    bridge.report('onReadCurrentPwmConfiguration', { status: 0, pwm1DutyCycle: 48 });
    expect([page.state, toast()]).toEqual([{ current: '500', waitsTo: undefined }, 'Successful operation']);
    for (const current of ['', '299', '1051', '5O0', '1050']) {
      page.setState({ current });
      page.write();
    }
    page.unmount();
    expect(bridge.sent()).toEqual([['readCurrent', true], ['writeCurrent', true, 100], ['writeCurrent', false, 0]]);
  });
});
