import { profilePacket, readProfilePacket } from './profilePackets';

const frame = (kind: number, length: number) => Array.from({ length }, (_, i) => (i === 5 ? kind : i));
const text = (packet: number[], length: number) => String.fromCharCode(...packet.slice(0, length));

test.each<[kind: number, length: number, hasLoad: boolean, behindPrefix: number[] | undefined]>([
  [32, 18, false, [15, 16, 17]],
  [32, 18, true, [7, 8, 15, 16, 17]],
  [20, 26, false, [24, 25]],
  [20, 26, true, [14, 15, 24, 25]],
  [3, 18, false, [0, 0, 0]],
  [3, 18, true, [0, 0, 0, 0, 0]],
  // Truncated frames are not sent.
  [20, 23, false, undefined],
  [32, 14, true, undefined],
  [3, 14, false, undefined],
])('a frame of kind %i with %i bytes becomes a profile packet, or none if truncated (load: %s)', (kind, length, hasLoad, behindPrefix) => {
  const packet = profilePacket(frame(kind, length), hasLoad);
  const prefix = hasLoad ? 'taverlynProfileV2' : 'taverlynProfile';
  expect(packet && [text(packet, prefix.length), packet.slice(prefix.length)]).toEqual(behindPrefix && [prefix, behindPrefix]);
  if (packet) expect(readProfilePacket(packet)).toEqual(behindPrefix!.slice(hasLoad ? 2 : 0));
});
