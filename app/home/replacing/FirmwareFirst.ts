import { OtaUtil } from '../../commands/firmware/OtaUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import type { MessageKey } from '../../core/MessageCatalog';
import { Timers } from '../../core/Timers';
import type { BridgeDevice } from '../../core/types/mesh';
import { reversedAddress } from '../../mesh/control/addressing';
import { senderAddress } from '../../mesh/control/sender';
import { QxBleApi } from '../../mesh/QxBleApi';
import { newerFirmware } from '../data/newerFirmware';
import { ReplaceUtil } from '../transports/ReplaceUtil';

const EXIT_MS = 3000;

/** Upgrades a new device over the direct link if its firmware is too old to replace another device. */
export class FirmwareFirst {
  private isOver = false;
  private readonly timers = new Timers();
  private readonly endings: (() => void)[] = [];

  constructor(private readonly device: BridgeDevice, private readonly owner: { goesOn(): void; done(): void; failed(reason?: MessageKey): void }) {
    void this.begin();
  }

  private async begin(): Promise<void> {
    const { device: { btAddrStr: btAddr }, timers, owner } = this;
    const found = await newerFirmware(this.device);
    if (this.isOver) return;
    if (!found.ok) return owner.failed();
    const { offered } = found;
    if (!offered) return owner.failed('replace_device_tips1');
    const link = () => {
      timers.cancel('exit');
      left();
      QxBleApi.exitNet();
      const upgrade = OtaUtil.getFirmwareFile(offered, () => this.isOver || owner.goesOn());
      this.endings.push(() => upgrade.quit(), () => QxBleApi.disconnect(btAddr));
      ReplaceUtil.connectByBle(btAddr);
    };
    const left = QxBleApi.on('onDeviceExited', reply => {
      if (senderAddress(reply) === btAddr) link();
    });
    this.endings.push(left, events.on('ota_progress', ({ status }) => {
      if (status === AppGlobals.OTA_STATUS_PROGRESS) return owner.goesOn();
      this.end();
      if (status === AppGlobals.OTA_STATUS_OK) owner.done();
      else owner.failed();
    }));
    timers.after('exit', EXIT_MS, link);
    QxBleApi.exitDevice(reversedAddress(btAddr));
  }

  end(): void {
    this.isOver = true;
    this.timers.end();
    for (const end of this.endings.splice(0)) end();
  }
}
