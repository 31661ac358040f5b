import { AppGlobals } from '../../core/AppGlobals';
import { AdvanceSceneConstants } from '../AdvanceSceneConstants';
import { AirSystemService, type GatewayAirUnit } from './AirSystemService';
import { HomeApiV5Table } from './HomeApiV5Table';

const unit = (id: number, type = 'iracc', versionType = 'system1'): GatewayAirUnit => ({
  id, type, name: `Unit ${id}`, onoff: true, windSpeed: '2', mode: 2, settingTemperature: '25.5', environmentTemperature: 22, versionType, airSystemName: 'Hall',
});

const record = (uid: string, index: number, systemType: string) => ({ uid, index, systemType, name: uid });

const accepted = {} as never;
const create = jest.spyOn(HomeApiV5Table, 'airSystemCreate');
const create2 = jest.spyOn(HomeApiV5Table, 'airSystem2Create');
const createUnit2 = jest.spyOn(HomeApiV5Table, 'airSystem2DeviceCreate');
const remove = jest.spyOn(HomeApiV5Table, 'airSystemDelete');
const list = jest.spyOn(HomeApiV5Table, 'airSystemList');

beforeEach(() => {
  AppGlobals.UUID = 'lakeside';
  for (const operation of [create, create2, createUnit2, remove]) operation.mockReset().mockResolvedValue(accepted);
});

const created = () => create.mock.calls.map(([, { index, systemType }]) => [index, systemType]);
const removed = () => remove.mock.calls.map(([{ uid }]) => uid);

describe('syncDevices', () => {
  const records = [record('gateway', -1, 'air'), record('one', 1, 'orvane'), record('gone', 2, 'air'), record('fresh', 3, 'newAir')];

  it.each<[string, GatewayAirUnit[], string, string[], unknown[]]>([
    ['deletes the records if no unit is reported', [], 'air', ['one', 'gone'], []],
    ['accepts an Orvane record for an air unit', [unit(1), unit(2)], 'air', [], []],
    ['doesn\'t accept a fresh-air record for an air unit', [unit(1), unit(2), unit(3), unit(4, 'ovd8')], 'air', [], [[3, 'air'], [4, 'orvane']]],
    ['compares fresh air with its own records', [unit(5)], 'newAir', ['fresh'], [[5, 'newAir']]],
    ['ignores second-generation units', [unit(1), unit(2), unit(7, 'iracc', 'system2')], 'air', [], []],
  ])('%s', async (_, units, systemType, stale, missing) => {
    list.mockResolvedValue({ airSystems: records });
    await AirSystemService.syncDevices(units, systemType);
    expect([removed(), created()]).toEqual([stale, missing]);
  });

  it.each<[string, number[] | undefined, string[]]>([
    ['is in another list of the gateway', [1], ['gone']],
    ['may be in another list that can\'t be read', undefined, []],
  ])('keeps the record of a unit that %s', async (_, kept, stale) => {
    list.mockResolvedValue({ airSystems: records });
    await AirSystemService.syncDevices([], 'air', async () => kept);
    expect(removed()).toEqual(stale);
  });

  it('changes nothing if the list can\'t be read, or arrives after the user has left the home', async () => {
    list.mockResolvedValueOnce({ error: 'refused' });
    await AirSystemService.syncDevices([], 'air');
    list.mockImplementationOnce(async () => {
      AppGlobals.UUID = 'hillcrest';
      return { airSystems: records };
    });
    await AirSystemService.syncDevices([], 'air');
    expect(removed()).toEqual([]);
  });
});

it('air units are stored in whole degrees, continuing after a rejection but not after a timeout', async () => {
  createUnit2.mockResolvedValueOnce({ error: 'exists' }).mockResolvedValueOnce({ error: 'no answer', failure: 'timeout' });
  await AirSystemService.syncDevicesNew([unit(1), unit(2, 'iracc', 'system2'), unit(3, 'iracc', 'system2'), unit(4, 'iracc', 'system2')], 0);
  expect(createUnit2.mock.calls.map(([{ name }, { index, settingTemperature, windSpeed }]) => [name, index, settingTemperature, windSpeed]))
    .toEqual([['Hall', 2, 25, 2], ['Hall', 3, 25, 2]]);
});

it.each([
  ['3.9', 2], ['3.8', 1], ['0.38', 2], ['0.37', 1], ['1', 1], ['', 1], ['new', 1],
])('with version "%s" of the home gateway, an IRACC gateway is registered as generation %i', async (version, generation) => {
  AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = version;
  await AirSystemService.addAir('Hall', '10.0.0.9', '502');
  expect([create.mock.calls.length, create2.mock.calls.length]).toEqual(generation === 1 ? [1, 0] : [0, 1]);
});

it('adding an Orvane switch that already has a record renames that record', async () => {
  create.mockResolvedValueOnce({ error: 'exists' });
  jest.spyOn(HomeApiV5Table, 'airSystemGetByParam').mockResolvedValue(record('one', 1, 'orvane'));
  const update = jest.spyOn(HomeApiV5Table, 'airSystemUpdate').mockResolvedValue(accepted);
  await AirSystemService.addOrvane(1, 'Study', 4);
  expect(update).toHaveBeenCalledWith({ uid: 'one' }, { groupId: 4, name: 'Study' });
});
