import { keepWithin, rhythmNodes } from './RhythmDial';

const [sunrise, , , asleep] = rhythmNodes;

test.each<[what: string, node: typeof asleep, asked: number, kept: number]>([
  ['after ten', sunrise, 70, 60], ['before four', sunrise, 3, 24], ['at half past six', sunrise, 39, 39],
  ['after midnight', asleep, 5, 5], ['in the afternoon', asleep, 96, 126], ['at five', asleep, 30, 12], ['halfway between', asleep, 69, 126],
])('a node of the day that is moved to a time %s stays within its hours', (_, node, asked, kept) => {
  expect(keepWithin(node, asked)).toBe(kept);
});
