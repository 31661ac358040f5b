import { toastLong, toastShort } from '../../../core/feedback';
import { log } from '../../../core/log';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { QxBleApi } from '../../../mesh/QxBleApi';

declare module '../../../core/routes' {
  interface RouteParams {
    STNFCSetting: undefined;
  }
}

export const LEAST_MA = 300;
export const MOST_MA = 1050;

/** A duty of 72 % drives 750 mA. */
const MA_PER_DUTY = 750 / 72;
const MOST_DUTY = 100;

export const dutyOf = (milliamps: number): number => Math.min(MOST_DUTY, Math.round(Math.trunc(milliamps) / MA_PER_DUTY));

export function currentOf(duty: number): number {
  if (duty === MOST_DUTY) return MOST_MA;
  return duty > 28 && duty < MOST_DUTY ? 10 * Math.round((duty * MA_PER_DUTY) / 10) : LEAST_MA;
}

interface State {
  /** In milliamps, as the user types it. */
  current: string;
  /** The phone waits for a driver to be held to it. */
  waitsTo?: 'read' | 'write';
}

/** The output current of a driver, which keeps it in its NFC tag. */
export class STNFCSetting extends Screen<State> {
  state: State = { current: '0' };

  protected override mounted(): void {
    this.addCleanup(QxBleApi.on('onTagDiscoveryCompleted', found => {
      log('STNFCSettingonTagDiscoveryCompleted', found);
      if (found.status === 0) return;
      this.setState({ waitsTo: undefined });
      if (found.status === 1) toastLong(MessageCatalog.t('nfc_tips5'));
      else if (found.status === 2) toastLong(found.error);
    }));
    this.addCleanup(QxBleApi.on('onReadCurrentPwmConfiguration', told => {
      log('STNFCSettingonReadCurrentPwmConfiguration', told);
      if (this.ended(told.status, 'nfc_tips3')) this.setState({ current: String(currentOf(told.pwm1DutyCycle)) });
    }));
    this.addCleanup(QxBleApi.on('onWritePwmConfiguration', told => {
      log('STNFCSettingonWritePwmConfiguration', told);
      this.ended(told.status, 'nfc_tips4');
    }));
  }

  /** Cancels a pending write, which the next driver near the phone would still get. */
  protected override unmounted(): void {
    this.stop();
  }

  private ended(status: number, failure: MessageKey): boolean {
    this.setState({ waitsTo: undefined });
    toastShort(MessageCatalog.t(status === 0 ? 'toast28' : status === 2 ? 'nfc_tips2' : failure));
    return status === 0;
  }

  read(): void {
    QxBleApi.readCurrent(true);
    this.setState({ waitsTo: 'read' });
  }

  get canWrite(): boolean {
    const current = Number(this.state.current);
    return current >= LEAST_MA && current <= MOST_MA;
  }

  write(): void {
    if (!this.canWrite) return;
    QxBleApi.writeCurrent(true, dutyOf(Number(this.state.current)));
    this.setState({ waitsTo: 'write' });
  }

  stop(): void {
    const { waitsTo } = this.state;
    if (waitsTo === 'read') QxBleApi.readCurrent(false);
    if (waitsTo === 'write') QxBleApi.writeCurrent(false, 0);
    this.setState({ waitsTo: undefined });
  }
}
