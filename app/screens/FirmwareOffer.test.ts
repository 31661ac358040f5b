import { Screen } from '../core/Screen';
import { panelFirmware } from '../home/panels/firmware';
import { joinMesh, LAMP, unit } from '../mesh/control/fakeMesh';
import { putUnits } from '../mesh/devices/units';
import { FirmwareOffer } from './FirmwareOffer';
import { recordingNavigator } from './screen.fixture';

jest.mock('../home/panels/firmware', () => ({ panelFirmware: jest.fn() }));
jest.useFakeTimers();

class Page extends Screen<object> {
  state = {};
  version = '7 2.4';
  readonly firmware = new FirmwareOffer(this, () => ({ btAddr: LAMP, pid: 9, cid: 1, appId: 7, version: this.version }));

  protected override mounted(): void {
    this.firmware.follow(version => void (this.version = version));
    void this.firmware.check();
  }
}

const reported = (version: string) => [unit({ version })];
const newest = { appId: 7, versionMajor: 2, versionMinor: 6, uri: '7_2_6.bin', descriptions: [] };

test('firmware is looked up again after a failure, and is no longer offered once it is installed', async () => {
  joinMesh(reported('7 2.4'));
  jest.mocked(panelFirmware)
    .mockResolvedValueOnce({ ok: false })
    .mockImplementation(async ({ versionMinor }) => ({ ok: true, offered: versionMinor < 6 ? newest : undefined }));
  const page = new Page({}, recordingNavigator());
  page.mount();
  await jest.advanceTimersByTimeAsync(9000);
  expect(page.firmware.offer.get()).toBeUndefined();
  await jest.advanceTimersByTimeAsync(1000);
  expect(page.firmware.offer.get()).toBe(newest);
  putUnits(reported('7 2.6'));
  await jest.advanceTimersByTimeAsync(0);
  expect([page.version, page.firmware.offer.get()]).toEqual(['7 2.6', undefined]);
  page.unmount();
});

test.each([['leaves the page', false, ['back']], ['keeps a page that works with any firmware', true, []]])('closing the offer of a mandatory update %s', async (_, isOptional, visited) => {
  jest.mocked(panelFirmware).mockResolvedValue({ ok: true, offered: { ...newest, force: true } });
  const navigator = recordingNavigator();
  const page = new Page({}, navigator);
  page.mount();
  const firmware = new FirmwareOffer(page, page.firmware.device, isOptional);
  await firmware.check();
  firmware.close();
  expect(navigator.visited).toEqual(visited);
  page.unmount();
});
