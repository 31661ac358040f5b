import { feedback, hideToast } from '../../core/feedback';
import { recordingNavigator } from '../screen.fixture';
import { EditRuverizSensorTime } from './EditRuverizSensorTime/EditRuverizSensorTime';
import { RuverizSelectLevel } from './RuverizSelectLevel/RuverizSelectLevel';

test.each<[what: string, time: number | string, touch: (page: EditRuverizSensorTime) => void, result: object | undefined]>([
  ['a ready-made one', '30', () => {}, { time: 30 }],
  ['one of the person\'s own, left as it was', 3725, () => {}, { time: 3725 }],
  ['other minutes and seconds of the same hour', 3725, page => page.chooseOwn(30), { time: 3630 }],
  ['a ready-made one that is taken back', 20, page => page.choose(20), { time: 0 }],
  ['less than nothing', -5, () => {}, undefined],
])('a time: %s', (_what, time, touch, result) => {
  hideToast();
  const callback = jest.fn<void, [object]>();
  const page = new EditRuverizSensorTime({ time, name: 'Unmanned time', callback }, recordingNavigator());
  touch(page);
  page.done();
  expect(callback.mock.calls[0]?.[0]).toEqual(result);
  expect(feedback.get().toast?.text).toBe(result ? undefined : 'Please enter time(s)');
});

test.each([[5, [], 5], [7, [], 0], [5, [5], 0], [5, [10], 10]])('a level: from %i by touching %j to %i', (level, touched, result) => {
  const callback = jest.fn();
  const page = new RuverizSelectLevel({ level, callback }, recordingNavigator());
  touched.forEach(touch => page.choose(touch));
  page.done();
  expect(callback).toHaveBeenCalledWith({ level: result });
});
