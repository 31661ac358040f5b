import { climateGateway } from '../../../commands/climateGateway';
import { feedback, hideToast } from '../../../core/feedback';
import type { AirUnit } from '../../../core/types/air';
import { recordingNavigator } from '../../screen.fixture';
import { NewAirSetting } from './NewAirSetting';

type Units = Awaited<ReturnType<typeof climateGateway.freshAir>>;
const unit = (values: object) => [{ id: '7', onoff: true, mode: 3, windSpeed: 2, environmentTemperature: 21, ...values }] as Units;

let reads: ((units: Units) => void)[];
const poll = jest.spyOn(climateGateway, 'freshAir');
const control = jest.spyOn(climateGateway, 'controlFreshAir');

beforeEach(() => {
  jest.useFakeTimers();
  hideToast();
  reads = [];
  poll.mockReset().mockImplementation(() => new Promise(resolve => void reads.push(resolve)));
  control.mockReset().mockResolvedValue(true);
});
afterEach(() => jest.clearAllTimers());

function open(systemType: string): NewAirSetting {
  const page = new NewAirSetting({ item: { id: 7, mode: 3, windSpeed: 1, environmentTemperature: 26 } as AirUnit, systemType }, recordingNavigator());
  page.mount();
  return page;
}

test('a fresh-air unit behind the gateway is polled and set, and an outdated answer doesn\'t undo a choice', async () => {
  const page = open('air');
  await jest.advanceTimersByTimeAsync(1000);
  reads[0](unit({}));
  await jest.advanceTimersByTimeAsync(1000);
  expect(page.state).toMatchObject({ mode: 3, windSpeed: 2, environmentTemperature: 21 });

  page.pickMode(8);
  reads[1](unit({ windSpeed: 5 }));
  await jest.advanceTimersByTimeAsync(1000);
  expect([page.state, feedback.get().toast?.text]).toMatchObject([{ mode: 8, windSpeed: 2 }, 'Successful operation']);
  page.pickMode(3);
  control.mockResolvedValue(false);
  page.pickWindSpeed(4);
  expect(control.mock.calls).toEqual([[{ id: 7, action: 'onoff', value: 0 }], [{ id: 7, action: 'mode', value: 3 }], [{ id: 7, action: 'windSpeed', value: 4 }]]);

  await jest.advanceTimersByTimeAsync(1000);
  reads[3](unit({ onoff: false }));
  await jest.advanceTimersByTimeAsync(0);
  expect([page.state, feedback.get().toast?.text]).toMatchObject([{ mode: 8, windSpeed: 2 }, 'Operation failed']);

  page.unmount();
  const asked = poll.mock.calls.length;
  await jest.advanceTimersByTimeAsync(5000);
  expect(poll).toHaveBeenCalledTimes(asked);
});

test('any other fresh-air unit shows changing sample values, and nothing is sent to it', () => {
  const page = open('newAir');
  page.pickMode(8);
  const seen = [0, 1, 2, 3, 4, 5].map(() => {
    const { quality: { pm25 }, environmentTemperature } = page.state;
    const shown = [pm25, environmentTemperature, page.isTooHigh('formaldehyde'), page.isTooHigh('voc')];
    jest.advanceTimersByTime(30_000);
    return shown;
  });
  expect(seen).toEqual([[20, 18, false, true], [22, 19, true, false], [24, 18, false, true], [26, 19, true, false], [28, 18, false, false], [20, 18, false, true]]);
  expect([page.state.mode, poll.mock.calls, control.mock.calls]).toEqual([8, [], []]);
});
