import type { BusDocument } from '../../core/types/bus';
import { channelsOf, idByte, withModule, withoutModule, withSavedModule, type ModulePlace } from './busDocument';

const unsaved: ModulePlace = { systemName: 'Garage', moduleId: -1, apperanceType: 0 };
const wrong = { ...unsaved, moduleId: '2' };

/** Both modules were given one id by mistake. */
function twoModules(): BusDocument {
  let document: BusDocument = { system: [{ name: 'Garage', gatewayName: 'Cabinet', gatewayIp: '10.0.0.1', gatewayId: '1', modules: [] }], rooms: [], devices: [] };
  for (const name of ['Left', 'Right']) {
    document = withModule(document, 'Garage', 0);
    document = withSavedModule(document, unsaved, { name, moduleId: '2', channels: channelsOf(document, unsaved, '1') });
  }
  return document;
}

const idsOf = ({ devices }: BusDocument) => devices.map(({ moduleId }) => moduleId);

test('deleting or renumbering one of two modules with the same id keeps the channels of the other', () => {
  const document = twoModules();
  expect(idsOf(withoutModule(document, wrong))).toEqual(Array(8).fill('2'));
  const mended = withSavedModule(document, wrong, { name: 'Left', moduleId: '3', channels: channelsOf(document, wrong, '1') });
  expect(idsOf(mended)).toEqual([...Array<string>(8).fill('3'), ...Array<string>(8).fill('2')]);
});

test.each([['2', 2], [' 12 ', 12], ['1.5', undefined], ['12abc', undefined], ['256', undefined], ['', undefined], [-1, undefined]])('the typed id "%s" is sent as %s', (id, byte) => {
  expect(idByte(id)).toBe(byte);
});
