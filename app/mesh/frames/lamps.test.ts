import { lightFrequency, lightPower, pinAssignment } from './lamps';
import { kestovaKeys, korrantLux, rhythmicMode, tesmireMode } from './partnerDevices';
import { readPowerUpState } from './powerUp';

type Read = (data: number[]) => unknown;

const decoders: Record<string, Read> = {
  frequency: lightFrequency.read, wiring: pinAssignment.read, mode: tesmireMode.read, rhythm: rhythmicMode.read,
  lux: korrantLux.read, keys: kestovaKeys.read, power: lightPower.read, powerUp: readPowerUpState,
};

test.each<[string, keyof typeof decoders, number[], unknown]>([
  ['a frequency', 'frequency', [83, 254, 0x20, 0x4e, 0, 0], { status: 254, value: { frequency: 20000 } }],
  ['a frequency that was stored', 'frequency', [83, 0], { status: 0 }],
  ['a frequency in signed bytes', 'frequency', [83, -2, -24, 3, 0, 0], { status: 254, value: { frequency: 1000 } }],
  ['a truncated frequency', 'frequency', [83, 254, 0x20, 0x4e, 0], undefined],
  ['a frequency from newer firmware', 'frequency', [83, 254, 0x20, 0x4e, 0, 0, 7], { status: 254, value: { frequency: 20000 } }],
  ['a frequency that was stored, with an echo', 'frequency', [83, 0, 0x20], { status: 0 }],
  ['the wiring of two swapped channels', 'wiring', [67, 254, 1, 2, 2, 1], { status: 254, value: { wiring: { factory: [1, 2], present: [2, 1] } } }],
  ['a truncated wiring', 'wiring', [67, 254, 1, 2, 2], undefined],
  ['a mode', 'mode', [52, 254, 1], { status: 254, value: { mode: 1 } }],
  ['a mode of another setting', 'mode', [88, 254, 1], undefined],
  ['a brightness in lux', 'lux', [95, 254, 0, 0, 0x2c, 1], { status: 254, value: { lux: 300 } }],
  ['keys', 'keys', [147, 254, 0, 1, 1], { status: 254, value: { keys: [0, 1, 1] } }],
  ['the power of no units', 'power', [0], []],
  ['the power of two units', 'power', [2, 3, 0, 1, 150, 0, 44, 1], [150, 300]],
  ['a truncated power', 'power', [2, 3], undefined],
  ['the previous state after power-up', 'powerUp', [0, 0, 0], { type: 1 }],
  ['off after power-up', 'powerUp', [2, 0, 0], { type: 2 }],
  ['on after power-up', 'powerUp', [2, 0, 1], { type: 3 }],
  ['a level after power-up', 'powerUp', [3, 0, 0xee, 0x7f], { type: 4, level: 32750 }],
  ['a group member that is off after power-up', 'powerUp', [4, 0, 0, 0, 0, 0, 0, 0], { type: 2 }],
  ['a group member that is on after power-up', 'powerUp', [4, 0, 255, 255, 0, 0, 0, 0], { type: 4, level: 65535, temperature: 0, deltaUv: 0 }],
  ['a colour after power-up', 'powerUp', [5, 0, 1, 0, 2, 0, 3, 0], { type: 4, level: 1, hue: 2, saturation: 3 }],
  ['a power-up state of another function', 'powerUp', [14, 0, 0xee, 0x7f, 1, 0, 2, 0], { type: 4, level: 32750 }],
  ['a truncated power-up state', 'powerUp', [5, 0, 1, 0, 2, 0, 3], undefined],
  ['an empty power-up state', 'powerUp', [], undefined],
])('the answer of a lamp is read: %s', (_, name, data, expected) => {
  const read = decoders[name](data);
  if (expected === undefined) expect(read).toBeUndefined();
  else expect(read).toMatchObject(expected as object);
});

test('random answers never throw', () => {
  let seed = 11;
  const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below;
  const starts = [52, 67, 83, 88, 95, 147, 0, 2, 4, 5];
  for (let round = 0; round < 3000; round++) {
    const data = [starts[random(starts.length)], ...Array.from({ length: random(40) }, () => random(512) - 256)];
    for (const read of Object.values(decoders)) read(data);
  }
});
