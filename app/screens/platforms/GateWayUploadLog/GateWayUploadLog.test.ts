import { gatewayLogs } from '../../../commands/gatewayLogs';
import { feedback, hideToast } from '../../../core/feedback';
import { recordingNavigator } from '../../screen.fixture';
import { GateWayUploadLog } from './GateWayUploadLog';

test('a log folder that the gateway can\'t read is reported', async () => {
  hideToast();
  const unread = '/root/golang/logs';
  jest.spyOn(gatewayLogs, 'entriesOf').mockImplementation(async path => (path === unread ? 'No such folder' : [{ name: 'gateway.log', dir: false, size: 1 }]));
  const page = new GateWayUploadLog({}, recordingNavigator());
  page.mount();
  await page.read();
  expect([page.state.folders?.length, feedback.get().toast?.text]).toEqual([1, `No such folder ${unread}`]);
  page.unmount();
});
