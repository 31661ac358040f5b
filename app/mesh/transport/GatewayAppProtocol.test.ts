import { commandToRelay, eventToRelay, relayToCommand } from './GatewayAppProtocol';

const far = [255, 255, 255, 255];

test.each([
  ['by virtual address', [3, 1, 2, 3, 4, 32, 170, 187], [181, 3, 1, 2, 3, 4, 170, 187]],
  ['by Bluetooth address', [3, 0, 0, 0, 0, 20, 1, 2, 3, 4, 5, 6, 32, 170], [181, 4, 1, 2, 3, 4, 5, 6, 170]],
  ['with signed bytes', [3, -1, -1, -1, -1, 32, -86], [181, 3, ...far, 170]],
  ['of an unknown kind', [3, 0, 0, 0, 0, 7, 1], [181]],
])('a frame of the bridge becomes a gateway command: %s', (_, relay, command) => {
  expect(relayToCommand(relay)).toEqual(command);
});

test('firmware goes to the device, or to the gateway itself', () => {
  const frames = [[3, 0, 0, 0, 0, 252, 9, 8], [3, 0, 0, 0, 0, 253, 7]];
  expect(frames.map(frame => relayToCommand(frame))).toEqual([[181, 15, 9, 8], [181, 16, 7]]);
  expect(frames.map(frame => relayToCommand(frame, true))).toEqual([[181, 20, 9, 8], [181, 21, 7]]);
});

test.each([
  [[181, 3, 1, 2, 3, 4, 170], [3, 1, 2, 3, 4, 32, 170]],
  [[181, 12, 1, 2, 3, 4], [3, 1, 2, 3, 4]],
  [[181, 4, 1, 2, 3, 4, 5, 6, 170], [3, ...far, 20, 1, 2, 3, 4, 5, 6, 32, 170]],
  [[181, 13, 1, 2], [3, ...far, 20, 1, 2]],
  [[181, 7], undefined],
  [[183, 3, 1, 2, 3, 4, 170], undefined],
])('command %p of another phone becomes relay frame %p', (command, relay) => {
  expect(commandToRelay(command)).toEqual(relay);
});

test.each([
  [[184, 4, 1, 2, 3, 4, 170], [3, ...far, 20, 1, 2, 3, 4, 32, 170]],
  [[184, 11, 9, 9], [3, ...far, 20, 9, 9]],
  [[184, 3], [3, ...far, 32]],
  [[184, 6, 1], undefined],
])('event %p of a mesh becomes relay frame %p', (event, relay) => {
  expect(eventToRelay(event)).toEqual(relay);
});
