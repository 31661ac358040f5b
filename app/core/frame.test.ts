import { block, bytes, counted, frame, i8, list, restBytes, u16, u16be, u32, u8 } from './frame';

test('a frame declaration writes and reads the same bytes', () => {
  const cases = [
    [frame([5], { id: u16, big: u16be, step: i8 }), { id: 0x1234, big: 0x1234, step: -2 }, [5, 0x34, 0x12, 0x12, 0x34, 0xfe]],
    [frame([], { time: u32, address: bytes(3) }), { time: 0xfffefdfc, address: [1, 2, 3] }, [0xfc, 0xfd, 0xfe, 0xff, 1, 2, 3]],
    [frame([1], { points: counted(u8, block({ x: u8, y: u8 })) }), { points: [{ x: 1, y: 2 }, { x: 3, y: 4 }] }, [1, 2, 1, 2, 3, 4]],
    [frame([1], { ids: list(u16) }), { ids: [1, 256] }, [1, 1, 0, 0, 1]],
  ] as const;
  for (const [declared, value, expected] of cases) {
    const { make, read } = declared as { make(value: unknown): number[]; read(bytes: readonly number[]): unknown };
    expect(make(value)).toEqual(expected);
    expect(read(expected)).toEqual(value);
  }
});

test('foreign and truncated frames are rejected, and signed bytes are read as unsigned', () => {
  const frequency = frame([3], { frequency: u32 });
  expect(frequency.read([3, -24, 3, 0, 0])).toEqual({ frequency: 1000 });
  for (const foreign of [undefined, [], [3], [3, 1, 2, 3], [2, 1, 2, 3, 4]]) expect(frequency.read(foreign)).toBeUndefined();
  expect(frame([9], { items: counted(u8, u16) }).read([9, 200, 1, 2])).toBeUndefined();
  expect(frame([9, 0], { rest: restBytes }).read([9])).toBeUndefined();
});
