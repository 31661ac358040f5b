import { isDemo } from '../core/conditions';
import { toastShort } from '../core/feedback';
import { refuse, requireMesh } from '../core/guards';
import { MessageCatalog, type MessageKey } from '../core/MessageCatalog';
import { Screen } from '../core/Screen';
import { MeshUtil } from '../home/MeshUtil';

/** Wait before reading again, so that reads that fail at once don't loop without a pause. */
const RETRY_MS = 1000;

interface SettingState<Value> {
  /** As reported by the device, then as edited by the user. */
  value?: Value;
  isSaving?: boolean;
  isSaved?: boolean;
}

/** Pages of lamps are opened with `controlId`, as groups have that too. */
export type DeviceParams = { btAddr: string } | { controlId: string | number; isGroup?: boolean };

/** Shows a setting that is stored on the device, and writes it back when the user saves. */
export abstract class SettingScreen<Value extends object, Params extends DeviceParams = { btAddr: string }> extends Screen<SettingState<Value>, Params> {
  state: SettingState<Value> = {};

  protected readonly btAddr: string = 'btAddr' in this.params ? this.params.btAddr : String(this.params.controlId);

  /** Undefined if the device doesn't answer; the request is then repeated. */
  protected abstract read(): Promise<Value | undefined>;
  /** Whether the device has accepted the value. Undefined if it wasn't sent and the user was told why. */
  protected abstract write(value: Value): Promise<boolean | undefined>;
  /** The error to show if the value can't be written. */
  protected fault(_value: Value): MessageKey | undefined {
    return undefined;
  }
  /** Groups don't answer, so only the connection to the mesh counts. */
  protected requireReachable(): boolean {
    const { params } = this;
    return 'isGroup' in params && params.isGroup ? isDemo() || requireMesh() : MeshUtil.requireReachable(this.btAddr);
  }
  /** Passes an accepted value on to the opener and the records, even if the user has left the page meanwhile. */
  protected accepted(_value: Value): void {}
  /** Opens the page to choose other devices for the same setting. If defined, the user is asked first. */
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
    if (!value) this.after('reading', RETRY_MS, () => void this.load());
  }

  change(part: Partial<Value>): void {
    const { value } = this.state;
    if (value && MeshUtil.authorityAdminOrUser()) this.setState({ value: { ...value, ...part } });
  }

  async save(): Promise<void> {
    const { value } = this.state;
    if (!value || !MeshUtil.authorityAdminOrUser() || !this.requireReachable()) return;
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
