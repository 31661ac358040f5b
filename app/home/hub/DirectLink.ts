import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { QxBleApi } from '../../mesh/QxBleApi';
import { LinkState } from '../../mesh/QxBleApi/linkState';
import type { HubPage } from './HubPage';

/**
 * Passes the events of the phone's direct link to a device on to the firmware upgrade that uses the link. Without an upgrade,
 * the link belongs to a replacement, which listens to the events itself.
 */
export class DirectLink {
  private mtu = 0;
  private offered: string[] = [];

  constructor(private readonly page: Pick<HubPage, 'addCleanup'>) {}

  listen(): void {
    const { page } = this;
    page.addCleanup(QxBleApi.on('onMtuChanged', mtu => void (this.mtu = mtu)));
    page.addCleanup(QxBleApi.on('onCharFound', ({ write }) => void (this.offered = write)));
    page.addCleanup(QxBleApi.on('onDeviceStatusChanged', ({ status }) => this.changed(status)));
    page.addCleanup(QxBleApi.on('onDataReceived', event => LinkUpgrade.current?.hear({ ...event, isFromDevice: true })));
    page.addCleanup(QxBleApi.on('onDataSent', event => LinkUpgrade.current?.hear({ ...event, isFromDevice: false })));
  }

  private changed(status: number): void {
    if (status === LinkState.READY) void LinkUpgrade.current?.linked(this.mtu, this.offered);
    // The next device may have a smaller MTU, or other characteristics.
    if (status === LinkState.DISCONNECTED) Object.assign(this, { mtu: 0, offered: [] });
  }
}
