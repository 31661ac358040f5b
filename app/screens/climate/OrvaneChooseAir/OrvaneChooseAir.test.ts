import { climateGateway } from '../../../commands/climateGateway';
import { recordingNavigator } from '../../screen.fixture';
import { OrvaneChooseAir } from './index';

type Params = OrvaneChooseAir['params'];

async function open(params: Omit<Params, 'callback'>) {
  const answers: unknown[][] = [];
  const page = new OrvaneChooseAir({ ...params, callback: chosen => void answers.push(chosen.map(({ id }) => id)) }, recordingNavigator());
  page.mount();
  await new Promise(resolve => setTimeout(resolve));
  return { page, answers, tap: (name: string) => page.choose(page.state.rows!.find(row => row.name === name)!) };
}

const unit = (id: number, name: string, type = 'iracc') => ({ id, name, type }) as NonNullable<Awaited<ReturnType<typeof climateGateway.units>>>[0];

test('an Orvane panel drives any number of units, and keeps those that the gateway doesn\'t list right now', async () => {
  const units = jest.spyOn(climateGateway, 'units').mockResolvedValueOnce(undefined).mockResolvedValue([unit(10, 'Study'), unit(3, ''), unit(2, 'Panel', 'ovd8')]);
  jest.spyOn(climateGateway.names, 'read').mockResolvedValue([{ id: 10, name: 'Den', roomId: 1 }]);
  const { page, answers, tap } = await open({ data: [{ id: 7, name: 'Attic' }] });
  expect([page.state.hasLoadFailed, answers]).toEqual([true, []]);
  await page.load();
  expect(page.state.rows!.map(({ name }) => name)).toEqual(['3', 'Attic', 'Den']);
  tap('Den');
  tap('3');
  tap('Attic');
  expect(answers).toEqual([[7, 10], [3, 7, 10], [3, 10]]);
  expect(units).toHaveBeenCalledTimes(2);
});

test('a panel on the mesh drives units behind the gateway, or one indoor unit of another panel', async () => {
  const behindPanel = { id: 'C8:2B:03:E9:00:30', type: 'HVAC' as const, visible: true };
  const airData = [
    { ...behindPanel, airIndex: 0, name: 'One' }, { ...behindPanel, airIndex: 1, name: 'Two' },
    { id: 1, name: 'Hall', visible: true }, { id: 2, name: 'Study', visible: true }, { id: 3, name: 'Hidden', visible: false },
  ];
  const { page, tap } = await open({ airData, data: [airData[2]] });
  const after = (name: string) => (tap(name), page.state.chosen.map(row => row.name).join(' '));
  expect(['Study', 'One', 'Two', 'Two', 'One', 'Hall'].map(after)).toEqual(['Hall Study', 'One', 'Two', '', 'One', 'Hall']);
  expect(page.state.rows).toHaveLength(4);
});
