import { builtInCatalogue } from '../../../core/catalogue';
import type { ParamsOf } from '../../../core/routes';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { openSetting } from '../../setting.fixture';
import { SeptumSensorSetting } from '../SeptumSensorSetting';
import { EditSeptumSensor } from '.';

const cid = 32771;

beforeEach(() => {
  jest.useFakeTimers();
  loadProducts(builtInCatalogue());
});
afterEach(() => void jest.useRealTimers());

const shown = ({ sensor, state }: EditSeptumSensor) =>
  sensor.parameters.filter(({ values }) => values).map(({ field, text = String }) => text(state.value![field]));

test.each([
  [163, ['7', '4.0m', '7', '15s', '0.1s', '0.60m', '0.00m']],
  [164, ['100%', '200s', 'Low']],
])('in the virtual experience sensor %i begins with %j', async (pid, texts) => {
  const { page } = await openSetting(EditSeptumSensor, { pid, cid }, { MESH_DEMO: 1 });
  expect(shown(page)).toEqual(texts);
});

test.each([
  [163, [113, 254, 5, 0x90, 1, 0, 0, 1, 0, 15, 0, 7, 60, 0], ['5', '4.0m', '7', '15s', '0.1s', '0.60m', '0.00m'], 'detectionRange', '2.3m', [112, 5, 230, 0, 0, 0, 1, 0, 15, 0, 7, 60, 0]],
  [163, [113, 254, 5, 0x90, 1, 0, 0, 10, 0, 15, 0, 7, 60, 0], ['5', '4.0m', '7', '15s', '1s', '0.60m', '0.00m'], 'filterTime', '100.0s', [112, 5, 0x90, 1, 0, 0, 0xe8, 3, 15, 0, 7, 60, 0]],
  [164, [116, 254, 100, 200, 0, 1, 0, 7], ['100%', '200s', 'High'], 'delayTime', '300s', [115, 100, 44, 1, 1, 0, 1]],
])('sensor %i reports %j, which shows as %j, and a new choice is written', async (pid, told, texts, field, choice, written) => {
  const { page, answer, frames } = await openSetting(EditSeptumSensor, { pid, cid });
  await answer(told);
  expect(shown(page)).toEqual(texts);

  const open = jest.spyOn(page.navigation, 'navigate');
  page.choose(page.sensor.parameters.find(parameter => parameter.field === field)!);
  const picker = new SeptumSensorSetting(open.mock.calls[0][1] as ParamsOf<'SeptumSensorSetting'>, page.navigation);
  picker.setState({ text: choice });
  picker.search();
  picker.choose(picker.state.choices[0].value);
  frames();
  void page.save();
  expect(frames()).toEqual([written]);
  page.unmount();
});
