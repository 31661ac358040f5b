import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { QxBleApi } from '../../mesh/QxBleApi';
import { LinkState } from '../../mesh/QxBleApi/linkState';
import type { HubPage } from './HubPage';

/** What the phone's direct link to one device tells goes to the upgrade that waits for that link. Without one the link is a replacement's, which listens itself. */
export class DirectLink {
  private mtu = 0;
  private offered: string[] = [];

  constructor(private readonly page: Pick<HubPage, 'endWith'>) {}

  listen(): void {
    const { page } = this;
    page.endWith(QxBleApi.on('onMtuChanged', mtu => void (this.mtu = mtu)));
    page.endWith(QxBleApi.on('onCharFound', ({ write }) => void (this.offered = write)));
    page.endWith(QxBleApi.on('onDeviceStatusChanged', ({ status }) => this.changed(status)));
    page.endWith(QxBleApi.on('onDataReceived', event => LinkUpgrade.current?.hear({ ...event, isFromDevice: true })));
    page.endWith(QxBleApi.on('onDataSent', event => LinkUpgrade.current?.hear({ ...event, isFromDevice: false })));
  }

  private changed(status: number): void {
    if (status === LinkState.READY) void LinkUpgrade.current?.linked(this.mtu, this.offered);
    // The next device may take less, or speak otherwise.
    if (status === LinkState.DISCONNECTED) Object.assign(this, { mtu: 0, offered: [] });
  }
}
