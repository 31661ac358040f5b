import type { HomeEventRecord } from '../../core/types/remote';
import { fromCloud, toCloud } from './cloudFrames';
import { HomeEventBatch } from './HomeEventBatch';

const HEAD = [3, 255, 255, 255, 255];

test.each([
  ['a virtual address', [3, 1, 2, 3, 4, 32, 170], { opCode: 0, cmd: [1, 2, 3, 4, 170] }],
  ['a Bluetooth address, without the marker after it', [3, 0, 0, 0, 0, 20, 1, 2, 3, 4, 5, 6, 32], { opCode: 1, cmd: [1, 2, 3, 4, 5, 6] }],
  ['signed bytes', [3, -1, -1, -1, -1, 32, -86], { opCode: 0, cmd: [255, 255, 255, 255, 170] }],
])('a frame goes to the cloud with %s', (_, frame, command) => expect(toCloud(frame)).toEqual(command));

test.each([
  [0, [1, 2], [...HEAD, 32, 1, 2]],
  [2, [9, 8, 7, 6, 5], [3, 9, 8, 7, 6, 32, 5]],
  [2, [9, 8, 7, 6], [3, 9, 8, 7, 6]],
  [3, [1, 2, 3, 4, 5, 6, 7], [...HEAD, 20, 1, 2, 3, 4, 5, 6, 32, 7]],
  [9, [1], undefined],
])('a message with code %i and bytes %j becomes the frame %j', (opCode, cmd, frame) => expect(fromCloud({ opCode, cmd })).toEqual(frame));

describe('notices of changes', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  /** "Kind action", with the version behind it where one counts. */
  const notice = (text: string): HomeEventRecord => {
    const [resourceType, action, version] = text.split(' ');
    return { resourceType, action, version: Number(version ?? 1) };
  };

  test.each([
    ['one of each kind, in order', ['Mesh update', 'Home update', 'Mesh create'], ['Mesh update', 'Home update']],
    ['the last one about units', ['DeviceUnit create', 'DeviceUnit update'], ['DeviceUnit update']],
    ['a deleted device stays deleted', ['homeDevice update', 'homeDevice delete', 'homeDevice update'], ['homeDevice delete']],
    ['the last state of a gateway', ['Gateway offline', 'Gateway online'], ['Gateway online']],
    ['an offline gateway stays offline despite other updates', ['Gateway update', 'Gateway offline', 'Gateway update'], ['Gateway offline']],
    ['none about units after one about their groups', ['DeviceUnitGroup update', 'DeviceUnit update'], ['DeviceUnitGroup update']],
    ['both if the one about units comes before the one about their groups', ['DeviceUnit update', 'DeviceUnitGroup update'], ['DeviceUnit update', 'DeviceUnitGroup update']],
    ['none about what the app loads otherwise', ['Group create', 'homeGroup create', 'DeviceButton update', 'GroupVersion update', 'DeviceUnitAttr update 2'], []],
  ])('are merged: %s', (_, given, passed) => {
    const heard: string[] = [];
    const batch = new HomeEventBatch(({ resourceType, action }) => void heard.push(`${resourceType} ${action}`));
    given.map(notice).forEach(one => batch.add(one));
    jest.advanceTimersByTime(1999);
    expect(heard).toEqual([]);
    jest.advanceTimersByTime(1);
    expect(heard).toEqual(passed);
  });

  test('are held back until no more arrive, and dropped when the home is left', () => {
    const heard = jest.fn();
    const batch = new HomeEventBatch(heard);
    batch.add(notice('Mesh update'));
    jest.advanceTimersByTime(1500);
    batch.add(notice('Home update'));
    jest.advanceTimersByTime(1500);
    expect(heard).not.toHaveBeenCalled();
    batch.clear();
    jest.advanceTimersByTime(5000);
    expect(heard).not.toHaveBeenCalled();
  });
});
