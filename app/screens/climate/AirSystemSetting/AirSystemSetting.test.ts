import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { AirSystemService } from '../../../cloud/services/AirSystemService';
import { climateGateway } from '../../../commands/climateGateway';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { writeHome } from '../../../core/homeDocuments';
import { recordingNavigator } from '../../screen.fixture';
import { AirSystemSetting } from '.';

const settle = () => new Promise(setImmediate);
const unit = { uid: 'unit', index: 4, systemType: 'air', name: 'Study' };
const gateway = (name: string) => ({ uid: name, name, ip: '10.0.0.1', port: '502', systemType: 'iracc' });
const answer = (method: 'getAllDevices' | 'getAllSystem2' | 'getAllDevicesNew', reply: object) => jest.spyOn(AirSystemService, method).mockResolvedValue(reply as never);

async function open(): Promise<AirSystemSetting> {
  const page = new AirSystemSetting({ systemType: 'air' }, recordingNavigator());
  page.mount();
  await settle();
  return page;
}
const names = ({ gateways }: AirSystemSetting) => gateways?.map(({ name }) => name);
const atGateway = jest.spyOn(climateGateway.gateways2, 'read');

beforeEach(() => {
  AppGlobals.UUID = 'lakeside';
  AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = '3.9';
  answer('getAllDevices', { airSystems: [unit, { ...unit, uid: 'orvane', index: -1, systemType: 'orvane' }] });
  answer('getAllSystem2', { airSystems: [gateway('Hall')] });
  answer('getAllDevicesNew', { airSystemDevices: [] });
  atGateway.mockResolvedValue(undefined);
});

test('a gateway that the server has deleted stays as long as the home gateway names it', async () => {
  atGateway.mockResolvedValue(['Hall', 'Attic'].map(name => ({ name, ip: '10.0.0.2', port: '502' })));
  const page = await open();
  expect([names(page), page.gateways?.[1]]).toMatchObject([['Hall', 'Attic'], { name: 'Attic', ip: '10.0.0.2', type: 'system2', systemType: 'air' }]);
  // Someone else has deleted it.
  events.emit('home_air_system', []);
  expect(names(page)).toEqual(['Attic']);
  atGateway.mockResolvedValue([]);
  await page.load();
  expect(names(page)).toEqual(['Hall']);
});

test('known air gateways stay listed if the server can\'t be read', async () => {
  writeHome('homeAirSystem', undefined as never);
  answer('getAllSystem2', { error: 'busy' });
  const page = await open();
  expect(page.state).toEqual({ gateways: undefined, hasLoadFailed: true });
  answer('getAllSystem2', { airSystems: [gateway('Hall')] });
  await page.load();
  expect([names(page), page.state.hasLoadFailed]).toEqual([['Hall'], false]);

  answer('getAllSystem2', { error: 'busy' });
  events.emit('update_gateway_info', 'air');
  await settle();
  expect([names(page), names(await open())]).toEqual([['Hall'], ['Hall']]);
});

test('only one air gateway can be added to an older home gateway', async () => {
  const page = await open();
  const canAdd = (version: string) => {
    AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = version;
    return page.canAdd;
  };
  expect(['3.9', '3.8', ''].map(canAdd)).toEqual([true, false, false]);
  events.emit('home_air_system', []);
  expect(canAdd('3.8')).toBe(true);
});
