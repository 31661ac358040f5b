import { isDemo } from '../core/conditions';
import { toastShort } from '../core/feedback';
import { isJoined, refuse } from '../core/guards';
import { MessageCatalog, type MessageKey } from '../core/MessageCatalog';
import { Screen } from '../core/Screen';
import { MeshUtil } from '../home/MeshUtil';

/** A read that fails at once does not run in circles. */
const AGAIN_MS = 1000;

interface SettingState<Value> {
  /** As the device has told it, and then as the person changes it. */
  value?: Value;
  isSaving?: boolean;
  isSaved?: boolean;
}

/** Lamps are opened by the id that groups have too. */
export type DeviceParams = { btAddr: string } | { controlId: string | number; isGroup?: boolean };

/** Shows what a device keeps for itself, and writes it back once the person says so. */
export abstract class SettingScreen<Value extends object, Params extends DeviceParams = { btAddr: string }> extends Screen<SettingState<Value>, Params> {
  state: SettingState<Value> = {};

  protected readonly btAddr: string = 'btAddr' in this.params ? this.params.btAddr : String(this.params.controlId);

  /** Undefined when the device stays silent; it is then asked again. */
  protected abstract read(): Promise<Value | undefined>;
  /** Whether the device has accepted the value. Undefined when the person has read already why it was not sent. */
  protected abstract write(value: Value): Promise<boolean | undefined>;
  /** What keeps the value from being written, to be told to the person. */
  protected fault(_value: Value): MessageKey | undefined {
    return undefined;
  }
  /** A group has no answer of its own. */
  protected isReachable(): boolean {
    const { params } = this;
    return 'isGroup' in params && params.isGroup ? isDemo() || isJoined() : MeshUtil.isReachable(this.btAddr);
  }
  /** Tells the opener and the records what the device has taken, even if the person has left meanwhile. */
  protected accepted(_value: Value): void {}
  /** Opens the page on which others are chosen that get the same. Where there is one, the person is asked. */
  copy?(): void;
  protected saved(): void {
    if (!this.copy) this.navigation.goBack();
  }

  protected override mounted(): void {
    this.closeWithDevice(this.btAddr);
    void this.load();
  }

  protected async load(): Promise<void> {
    const value = await this.read();
    this.setState({ value });
    if (!value) this.after('reading', AGAIN_MS, () => void this.load());
  }

  change(part: Partial<Value>): void {
    const { value } = this.state;
    if (value && MeshUtil.authorityAdminOrUser()) this.setState({ value: { ...value, ...part } });
  }

  async save(): Promise<void> {
    const { value } = this.state;
    if (!value || !MeshUtil.authorityAdminOrUser() || !this.isReachable()) return;
    const fault = this.fault(value);
    if (fault) return void refuse(fault);
    this.setState({ isSaving: true });
    const isSaved = await this.write(value);
    if (isSaved) this.accepted(value);
    if (!this.isMounted) return;
    this.setState({ isSaving: false, isSaved });
    if (!isSaved) return void (isSaved === false && refuse('toast29'));
    toastShort(MessageCatalog.t('toast28'));
    this.saved();
  }
}
