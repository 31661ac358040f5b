import * as gateway from '../cloud/askGateway';
import { gatewaySystem } from './gatewaySystem';

test.each<[string, number, number[]]>([
  ['Shanghai', -480, [15, 22]],
  ['Kolkata', -330, [17, 0]],
  ['St. John\u2019s', 210, [2, 9]],
])('the time window for automatic updates is sent in UTC and reads back unchanged: %s', async (_, offset, hours) => {
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(offset);
  const asked = jest.spyOn(gateway, 'askGateway').mockImplementation(async (_path, body) => body ?? { body: asked.mock.calls[0][1] });
  const updates = { isOn: true, startHour: 23, endHour: 6 };
  await gatewaySystem.setAutomaticUpdates(updates);
  expect(asked.mock.calls[0][1]).toEqual({ auto_ota: true, ota_begin_hour: hours[0], ota_end_hour: hours[1] });
  expect(await gatewaySystem.automaticUpdates()).toEqual(updates);
  jest.restoreAllMocks();
});
