import { unpacked } from '../../../sim/data/homes';
import type { Device } from '../../../sim/mesh/Device';
import type { FirmwareHabits } from '../../../sim/mesh/FirmwareReceiver';
import { phoneBridge } from '../../../sim/mesh/inProcess';
import { MeshWorld } from '../../../sim/mesh/MeshWorld';
import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { OtaUtil } from '../../commands/firmware/OtaUtil';
import { events } from '../../core/events';
import { SECURITY_MARK } from '../../mesh/frames/firmware';
import { QxBleApi, replaceBridge } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { files } from '../../platform/files';
import { DirectLink } from './DirectLink';

const PROGRESS = 16;
const MCU = 61776;
const KEY = Array.from({ length: 16 }, (_, i) => 200 + i);

let device: Device;
let written: string[];
let reports: { status: number; percent: number }[];
let endings: (() => void)[];

beforeEach(() => {
  jest.useFakeTimers();
  written = [];
  reports = [];
  endings = [events.on('ota_progress', report => void reports.push(report))];
  const world = new MeshWorld([], { paceMs: 5, record: ([name]) => void written.push(name) });
  replaceBridge(phoneBridge(world));
  device = world.device(unpacked[0].btAddr);
  new DirectLink({ addCleanup: end => void endings.push(end) }).listen();
});

afterEach(() => {
  LinkUpgrade.current?.quit();
  for (const end of endings) end();
  jest.useRealTimers();
});

const image = (length: number) => Uint8Array.from({ length }, (_, i) => (i * 7 + (i >> 8)) & 0xff);
const secured = (length: number) => Uint8Array.from([...image(length), ...new Array<number>(16).fill(9), ...SECURITY_MARK, ...KEY]);
const connect = () => QxBleApi.connect(device.btAddr, '');
const ends = () => reports.filter(({ status }) => status !== PROGRESS).map(({ status }) => status);

async function upgrade(file: Uint8Array, habits: FirmwareHabits = {}, mcuAppId?: number): Promise<void> {
  Object.assign(device.firmware, habits);
  new LinkUpgrade(Promise.resolve(file), mcuAppId);
  connect();
  await jest.advanceTimersByTimeAsync(120_000);
}

test.each<[string, length: number, habits: FirmwareHabits, mcuAppId: number | undefined]>([
  ['an older device', 1000, { isOlder: true }, undefined],
  ['a device', 5000, {}, undefined],
  ['a device whose last block fills its window', 2012, {}, undefined],
  ['the controller behind a device', 70_000, {}, MCU],
  ['a controller that misses a block', 5000, { losesBlock: 3 }, MCU],
  ['a controller that misses the last block but one', 1000, { losesBlock: 3 }, MCU],
])('%s gets every byte of its image', async (_, length, habits, mcuAppId) => {
  await upgrade(image(length), habits, mcuAppId);
  expect(device.firmware.installed).toEqual([...image(length)]);
  expect(ends()).toEqual([0]);
  const percents = reports.map(({ percent }) => percent);
  expect([percents.length > 3, percents[0], percents.at(-1)]).toEqual([true, 0, 100]);
});

test.each([true, false])('a device with a key only accepts an image with that key (older device: %s)', async isOlder => {
  await upgrade(secured(3000), { isOlder, key: KEY });
  expect([ends(), device.firmware.installed]).toEqual([[0], [...image(3000)]]);
  delete device.firmware.installed;
  await upgrade(image(3000));
  expect([ends().length, ends()[1] > 0, device.firmware.installed]).toEqual([2, true, undefined]);
});

test('a controller receives the key as part of the image', async () => {
  await upgrade(secured(3000), {}, MCU);
  expect([ends(), device.firmware.installed]).toEqual([[0], [...secured(3000)]]);
});

test.each<[string, FirmwareHabits, mcuAppId: number | undefined]>([
  ['an older device rejects the image', { isOlder: true, refusesImage: true }, undefined],
  ['a device rejects the image', { refusesImage: true }, undefined],
  ['the link to an older device is lost', { isOlder: true, losesLinkAfter: 600 }, undefined],
  ['the link to a device is lost', { losesLinkAfter: 600 }, undefined],
  ['the link to a controller is lost', { losesLinkAfter: 600 }, MCU],
])('when %s, the upgrade fails once, and the next one starts afresh', async (_, habits, mcuAppId) => {
  await upgrade(image(1000), habits, mcuAppId);
  expect([ends().length, ends()[0] > 0, device.firmware.installed]).toEqual([1, true, undefined]);
  await upgrade(image(900), { refusesImage: false, losesLinkAfter: undefined }, mcuAppId);
  expect([ends()[1], device.firmware.installed]).toEqual([0, [...image(900)]]);
});

test('the upgrade of a controller restarts when its link is back', async () => {
  Object.assign(device.firmware, { losesLinkAfter: 600 });
  new LinkUpgrade(Promise.resolve(image(1000)), MCU);
  connect();
  await jest.advanceTimersByTimeAsync(10_000);
  Object.assign(device.firmware, { losesLinkAfter: undefined });
  connect();
  await jest.advanceTimersByTimeAsync(10_000);
  expect([ends(), device.firmware.installed]).toEqual([[0], [...image(1000)]]);
});

test('a download that fails leaves nothing to send, least of all the image for another device', async () => {
  const offered = { appId: 5, versionMajor: 1, versionMinor: 0, uri: 'https://catalogue/5' };
  jest.spyOn(files, 'read').mockResolvedValue(image(1000));
  const download = jest.spyOn(files, 'download').mockResolvedValueOnce();
  OtaUtil.getFirmwareFile(offered);
  await jest.advanceTimersByTimeAsync(0);
  expect(download.mock.calls[0].slice(0, 2)).toEqual([offered.uri, expect.stringMatching(/^file:\/\/\/.*\/5_1_0\.bin$/)]);
  download.mockRejectedValueOnce(new Error('404'));
  OtaUtil.getFirmwareFile({ ...offered, appId: 6 });
  // Nobody pings the mesh meanwhile.
  PingUtil.pingDataDelay(1);
  connect();
  await jest.advanceTimersByTimeAsync(20_000);
  expect([ends().length, ends()[0] > 0, written]).toEqual([1, true, ['connect']]);
  PingUtil.pingDataDelay(1);
  expect(written).toContain('pingDelay');
});
