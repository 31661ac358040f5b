import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { lacksPermissions, RequestPermissionUtil } from '../../../core/permissions';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { requestPermissions } from '../../../platform/permissions';
import type { Welcome } from './Welcome';

const ASK_AGAIN_MS = 1000;
const LOCATION = ['android.permission.ACCESS_COARSE_LOCATION', 'android.permission.ACCESS_FINE_LOCATION'];
const STORAGE = ['android.permission.WRITE_EXTERNAL_STORAGE', 'android.permission.READ_EXTERNAL_STORAGE'];

/** Explains Android's permissions and waits until they are given. */
export class Permissions {
  constructor(private readonly page: Welcome) {}

  listen(): void {
    this.page.on('requst_permission', () => {
      this.page.setState({ dialog: 'permissions' });
      this.askSoon();
    });
    this.page.addCleanup(QxBleApi.on('permissions', () => {
      if (this.page.state.dialog !== 'permissions') return;
      RequestPermissionUtil.REQUEST_PERMISSION = false;
      ConfigStore.putValue('requestPermissions', '2');
      this.done();
    }));
    this.page.addCleanup(QxBleApi.on('permissionFail', () => {
      RequestPermissionUtil.REQUEST_PERMISSION = false;
    }));
  }

  private askSoon(): void {
    this.page.after('permissions', ASK_AGAIN_MS, () => {
      this.askSoon();
      void this.ask();
    });
  }

  /** Android 12 and later can grant an approximate location only, or the search for Bluetooth devices without any. Both are enough. */
  private async ask(): Promise<void> {
    if (lacksPermissions()) {
      const granted = await requestPermissions([...LOCATION, ...STORAGE]).catch(() => new Set<string>());
      const has = (name: string) => granted.has(name);
      if (LOCATION.some(has)) ConfigStore.putValue('location', '1');
      if (STORAGE.some(has)) ConfigStore.putValue('readWrite', '1');
      if (lacksPermissions()) return;
    }
    this.done();
    events.emit('request_permissions', 1);
  }

  /** Closes the explanation and stops asking. */
  done(): void {
    this.page.cancel('permissions');
    if (this.page.state.dialog === 'permissions') this.page.closeDialog();
  }
}
