import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { fromCloud } from '../../cloud/MqttClientUtil/cloudFrames';
import { SeededRandom } from '../../core/broken.fixture';
import { parseJson } from '../../core/json';
import { onVendorDataReceived } from '../../home/replies';
import { commandToRelay, eventToRelay } from '../transport/GatewayAppProtocol';

/** Broken input from a device, a gateway or the cloud must neither throw nor loop forever. */

interface Decoder {
  read(data: number[]): unknown;
}

const isDecoder = (value: unknown): value is Decoder => typeof (value as Decoder | undefined)?.read === 'function';

const decoders = readdirSync(__dirname).filter(file => /^\w+\.ts$/.test(file) && file !== 'fields.ts').flatMap(file => {
  const exported = require(join(__dirname, file)) as Record<string, unknown>;
  return Object.entries(exported).flatMap(([name, value]) => (isDecoder(value) ? [[`${file} ${name}`, value] as const] : []));
});

const random = new SeededRandom();
const inputs = Array.from({ length: 2000 }, () => Array.from({ length: random.below(40) }, () => random.below(384) - 128));

test('random device frames never throw', () => {
  expect(decoders.length).toBeGreaterThan(50);
  const broken = decoders.flatMap(([name, { read }]) => {
    try {
      for (const input of inputs) read([...input]);
      return [];
    } catch (error) {
      return [`${name}: ${String(error)}`];
    }
  });
  expect(broken).toEqual([]);
});

test('random vendor replies never throw, whatever their operation', () => {
  jest.spyOn(console, 'error').mockImplementation();
  const operations = [0x1002, 5, 6, 7, 13, 0x8005, 0xffff, -32763, ...Array.from({ length: 64 }, (_, i) => i)];
  for (const data of inputs.slice(0, 300)) {
    for (const opcode of operations) expect(() => onVendorDataReceived({ opcode, data, addr: data.slice(0, 6), srcType: 2 })).not.toThrow();
  }
});

test('random relayed frames never throw', () => {
  for (const input of inputs) {
    expect(() => [commandToRelay(input), eventToRelay(input), fromCloud({ opCode: input.length % 6, cmd: input })]).not.toThrow();
  }
  for (const cmd of [undefined, null, 'abc', {}, [1, 'x'], [1, 1.5], [1, 999]]) expect(fromCloud({ opCode: 2, cmd: cmd as never })).toBeUndefined();
});

test('null entries are removed from lists of records, but kept in lists of values', () => {
  expect(parseJson('{"groups":[null,{"groupId":1},null],"scenes":[null],"places":[1,null,3]}')).toEqual({ groups: [{ groupId: 1 }], scenes: [], places: [1, null, 3] });
});
