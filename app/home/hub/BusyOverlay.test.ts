import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { hideToast } from '../../core/feedback';
import { storeHome } from '../../core/store.fixture';
import { isOnLan, setTransport } from '../../mesh/transport/transport';
import { hub } from './hub.fixture';

const { open, toast, overlay, wait } = hub;

describe('the busy overlay', () => {
  const WAIT = 'Please wait';

  test.each<[kind: number, text: string, timeMs: number, message: string | undefined]>([
    [1, WAIT, 10_000, 'Please try again'],
    [3, WAIT, 5000, 'Delete failed, please try again'],
    [4, WAIT, 10_000, 'Add out time, please try again'],
    [9, 'Data synchronization', 45_000, undefined],
    [10, WAIT, 10_000, undefined],
    [12, 'Data update, waiting for the next step', 30_000, undefined],
    [16, WAIT, 5000, undefined],
    [19, WAIT, 30_000, 'The connection times out, exit the APP, try to turn on and off the Bluetooth of the phone, and try again'],
  ])('of kind %i shows "%s" for %i ms', (kind, text, timeMs, message) => {
    open();
    hideToast();
    AppGlobals.LOADING_TIME = 45_000;
    events.emit('loading', kind);
    wait(timeMs - 1);
    expect([overlay(), toast()]).toEqual([text, undefined]);
    wait(1);
    expect([overlay(), toast()]).toEqual([undefined, message]);
  });

  test('keeps its text and time when other work starts, but ends with the message of that work', () => {
    open();
    events.emit('loading', 4);
    wait(9000);
    events.emit('loading', 3);
    wait(1000);
    expect([overlay(), toast()]).toEqual([undefined, 'Delete failed, please try again']);
  });

  test('ends with a message if the first device of a home doesn\'t answer, although there is no mesh to join yet', () => {
    storeHome('home', { homeDevice: { devices: [] } });
    open();
    const added = jest.fn();
    hub.page.on('add_single_device', added);
    events.emit('loading', 4);
    hub.bridge.report('onMeshStatus', 3);
    wait(10_000);
    expect([overlay(), toast(), added.mock.calls]).toEqual([undefined, 'Add out time, please try again', [['0']]]);
    storeHome('home', { homeDevice: undefined });
  });

  test('always ends, even if a ping extends its time', () => {
    open();
    AppGlobals.LOADING_TIME = 20_000;
    events.emit('loading', 9);
    wait(15_000);
    hub.bridge.report('load', 0);
    wait(29_999);
    expect(overlay()).toBe('Data synchronization');
    wait(1);
    expect(overlay()).toBeUndefined();
  });

  test('of a replacement that times out returns the phone to its own mesh', () => {
    open();
    Object.assign(AppGlobals, { REPLACE_BTADDR: 'AA:01', MESH_PWD: '4711' });
    events.emit('loading', 19);
    wait(30_000);
    hub.bridge.sent();
    wait(4500);
    expect(hub.bridge.sent()).toContainEqual(['switchNet', '1001', '4711', AppGlobals.USING_NAME, true]);
    expect(AppGlobals.REPLACE_BTADDR).toBe('');
  });

  test('closes with its page, and a failed join shows a message even without it', () => {
    open();
    hub.bridge.report('onMeshStatus', 3);
    wait(10_000);
    expect(toast()).toBe('Please try again');
    events.emit('loading', 1);
    hub.page.unmount();
    expect(overlay()).toBeUndefined();
  });
});

test('the dialog for a batch of new devices only closes once they no longer answer', () => {
  open();
  AppGlobals.ADD_ALL_ROOM_ID = 3;
  events.emit('loading', 11);
  wait(29_000);
  hub.bridge.report('load', 1);
  wait(29_999);
  hub.page.onRequestClose();
  expect([hub.page.state.dialog, overlay()]).toEqual(['batch', undefined]);
  wait(1);
  expect([hub.page.state.dialog, AppGlobals.ADD_ALL_ROOM_ID]).toEqual([undefined, -1]);

  // If the user only now reports that no lamp flashes any more, there is nothing to wait for.
  events.emit('loading', 11);
  wait(0);
  expect(hub.page.state.dialog).toBeUndefined();

  // If the user reports that some still flash, the question is asked again, however long ago the last device has answered.
  const asked = jest.fn();
  hub.page.addCleanup(events.on('show_add_all_devices_tips', asked));
  AppGlobals.ADD_ALL_ROOM_ID = 3;
  hub.bridge.report('load', 1);
  wait(29_000);
  events.emit('loading', 6);
  wait(5000);
  expect(asked).toHaveBeenCalledTimes(1);

  // A mesh that keeps connecting and disconnecting doesn't keep the dialog open forever.
  AppGlobals.ADD_ALL_ROOM_ID = 3;
  events.emit('loading', 11);
  for (let minute = 0; minute < 10; minute += 0.25) {
    hub.bridge.report('load', 0);
    wait(15_000);
  }
  expect(hub.page.state.dialog).toBeUndefined();
});

test('after a batch, the phone uses the gateway on the LAN again, even if the cloud doesn\'t answer', () => {
  open();
  setTransport('bluetoothBesideLan');
  AppGlobals.ADD_ALL_ROOM_ID = 3;
  events.emit('loading', 11);
  wait(30_000);
  expect(isOnLan()).toBe(true);
});
