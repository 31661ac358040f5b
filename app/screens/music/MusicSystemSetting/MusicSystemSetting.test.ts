import * as gateway from '../../../cloud/askGateway';
import { AppGlobals } from '../../../core/AppGlobals';
import { feedback, hideToast } from '../../../core/feedback';
import type { MusicSystem } from '../../../core/types/gateway';
import { recordingNavigator } from '../../screen.fixture';
import { MusicSystemSetting } from './MusicSystemSetting';

/** Contains fields that only the gateway understands. */
const lounge = { uuid: 'lounge', name: 'Lounge', ip: '192.168.1.20:21501', conn: true, playList: [{ id: '1', name: 'Morning', songs: 3 }] } as unknown as MusicSystem;

let kept: unknown[];
let answers: boolean;
let navigator: ReturnType<typeof recordingNavigator>;
const written: unknown[][] = [];

beforeEach(() => {
  [kept, answers, navigator] = [[lounge], true, recordingNavigator()];
  written.length = 0;
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner' });
  hideToast();
  jest.spyOn(gateway, 'askGateway').mockImplementation(async () => structuredClone({ status: kept }) as never);
  jest.spyOn(gateway, 'tellGateway').mockImplementation(async (_, body) => {
    const { tcpInfos } = body as { tcpInfos: unknown[] };
    written.push(tcpInfos);
    if (answers) kept = tcpInfos;
    return answers;
  });
});

function open(item?: MusicSystem): MusicSystemSetting {
  const page = new MusicSystemSetting({ item }, navigator);
  page.mount();
  return page;
}
const seen = () => [feedback.get().toast?.text, navigator.visited];

test('a system that the gateway did not accept at first is added once, and the others stay as they are', async () => {
  const page = open();
  await page.done();
  expect(feedback.get().toast?.text).toBe('Please enter a name');
  page.setState({ name: 'Hall', host: ':80' });
  await page.done();
  expect([seen(), written]).toEqual([['Please enter IP address', []], []]);

  page.setState({ host: '10.0.0.5:80' });
  answers = false;
  await page.done();
  expect(seen()).toEqual(['Operation failed', []]);
  answers = true;
  await page.done();
  expect(seen()).toEqual(['Successful operation', ['back']]);
  const hall = { uuid: expect.stringMatching(/^\w{6}$/), name: 'Hall', ip: '10.0.0.5:21501' };
  expect(written).toEqual([[lounge, hall], [lounge, hall]]);
  expect(written[0]).toEqual(written[1]);
});

test('the only music system can be deleted, and saving a deleted one does not create it again', async () => {
  await open(lounge).delete();
  expect([written, seen()]).toEqual([[[]], ['Successful operation', ['back']]]);
  await open(lounge).done();
  expect([written.length, seen()]).toEqual([1, ['Operation failed', ['back']]]);
});

test('a member without rights can\'t change a music system', async () => {
  AppGlobals.AUTHORITY = 'user';
  const page = open(lounge);
  await page.done();
  await page.delete();
  expect([written, navigator.visited]).toEqual([[], []]);
});
