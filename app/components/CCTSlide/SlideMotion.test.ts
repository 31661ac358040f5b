import { fractionToValue, KORRANT_CCT_TABLE, valueToFraction } from './scale';
import { SlideMotion, type SlideSettings } from './SlideMotion';

/** A track of 100 units in a slider that starts at page x 50. A thumb at the left end has its centre at page x 60. */
function slider(settings: Partial<SlideSettings>) {
  const reported: [string, number][] = [];
  const all: SlideSettings = {
    min: 0, max: 100, step: 1, width: 120, thumbSize: 20,
    onChange: value => reported.push(['move', value]),
    onAfterChange2: value => reported.push(['end', value]),
    ...settings,
  };
  const motion = new SlideMotion(all, () => {});
  motion.fix_X = 50;
  return { motion, reported, pass: (defaultValue: number) => motion.takeIn({ ...all, defaultValue }) };
}

test.each([
  ['a plain scale', { min: 0, max: 100, step: 1 }, [[0, 0], [0.5, 50], [1, 100]]],
  ['steps from the minimum, with halves rounded up', { min: 1, max: 5, step: 1 }, [[0.6, 3], [0.625, 4]]],
  ['a descending scale', { min: -40, max: -100, step: 1 }, [[0, -40], [0.5, -70], [1, -100]]],
  ['a mirrored scale', { min: 2700, max: 6500, step: 100, needMirrorMode: true }, [[0, 6500], [1, 2700]]],
])('slider positions convert to values and back: %s', (_, scale, pairs) => {
  for (const [fraction, value] of pairs) {
    expect(fractionToValue(scale, fraction)).toBe(value);
    if (Number.isInteger(fraction * 2)) expect(valueToFraction(scale, value)).toBeCloseTo(fraction);
  }
});

test('a drag reports every movement and the ends exactly', () => {
  const { motion, reported } = slider({ defaultValue: 40 });
  motion.grant(100);
  motion.move(110);
  motion.move(140.4);
  motion.release(500);
  expect(reported).toEqual([['move', 50], ['move', 80], ['end', 100]]);

  const leaving = slider({ defaultValue: 40 });
  leaving.motion.grant(100);
  leaving.motion.move(110);
  leaving.motion.end();
  leaving.motion.end();
  expect(leaving.reported).toEqual([['move', 50], ['end', 50]]);

  const mirrored = slider({ min: 2700, max: 6500, step: 100, needMirrorMode: true, defaultValue: 4000 });
  mirrored.motion.grant(100);
  mirrored.motion.release(0);
  expect(mirrored.reported).toEqual([['end', 6500]]);
});

test.each<[Partial<SlideSettings>, number, number, number]>([
  [{}, 70, 40, 100],
  [{ min: 2700, max: 6500, step: 100 }, 4000, 4200, 100],
])('after a release, the slider ignores the old value until a new one has arrived', (settings, old, next, finger) => {
  const { motion, pass } = slider({ ...settings, defaultValue: old });
  motion.grant(120);
  motion.move(finger);
  pass(old);
  const underFinger = motion.process;
  motion.release(finger);
  pass(old);
  expect(motion.process).toBe(underFinger);
  pass(next + (settings.step ?? 1));
  expect(motion.process).not.toBe(underFinger);
  pass(old);
  expect(motion.process).toBeCloseTo(valueToFraction({ min: 0, max: 100, step: 1, ...settings }, old));
});

test('if the owner has followed the drag, the old value moves the thumb back', () => {
  const { motion, pass } = slider({ defaultValue: 70 });
  motion.grant(130);
  motion.move(100);
  pass(40);
  motion.release(100);
  pass(70);
  expect(motion.process).toBeCloseTo(0.7);
});

test('the partner lamp table runs from 1600 to 12000 K', () => {
  expect([1, 35, 50, 51, 61].map(position => KORRANT_CCT_TABLE[position])).toEqual([1600, 5000, 6500, 7000, 12000]);
});
