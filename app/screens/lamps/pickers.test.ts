import { feedback, hideToast } from '../../core/feedback';
import { recordingNavigator } from '../screen.fixture';
import { EditRuverizSensorTime } from './EditRuverizSensorTime/EditRuverizSensorTime';
import { RuverizSelectLevel } from './RuverizSelectLevel/RuverizSelectLevel';

test.each<[what: string, time: number | string, touch: (page: EditRuverizSensorTime) => void, result: object | undefined]>([
  ['a preset', '30', () => {}, { time: 30 }],
  ['a custom time, left unchanged', 3725, () => {}, { time: 3725 }],
  ['new minutes and seconds in the same hour', 3725, page => page.chooseOwn(30), { time: 3630 }],
  ['a preset that is unticked', 20, page => page.choose(20), { time: 0 }],
  ['a negative time', -5, () => {}, undefined],
])('the time picker returns or rejects %s', (_what, time, touch, result) => {
  hideToast();
  const callback = jest.fn<void, [object]>();
  const page = new EditRuverizSensorTime({ time, name: 'Unmanned time', callback }, recordingNavigator());
  touch(page);
  page.done();
  expect(callback.mock.calls[0]?.[0]).toEqual(result);
  expect(feedback.get().toast?.text).toBe(result ? undefined : 'Please enter time(s)');
});

test.each([[5, [], 5], [7, [], 0], [5, [5], 0], [5, [10], 10]])('the level picker changes %i by touches on %j to %i', (level, touched, result) => {
  const callback = jest.fn();
  const page = new RuverizSelectLevel({ level, callback }, recordingNavigator());
  touched.forEach(touch => page.choose(touch));
  page.done();
  expect(callback).toHaveBeenCalledWith({ level: result });
});
