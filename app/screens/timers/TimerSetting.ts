import { toastShort, withProgress } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { MessageCatalog } from '../../core/MessageCatalog';
import { MeshUtil } from '../../home/MeshUtil';
import { type DeviceParams, SettingScreen } from '../SettingScreen';

/** A timer that devices keep in one of their slots. */
export abstract class TimerSetting<Value extends object, Params extends DeviceParams> extends SettingScreen<Value, Params> {
  abstract readonly isNew: boolean;
  /** Deletes the timer. Resolves with whether the device has confirmed this. */
  protected abstract forget(): Promise<boolean>;

  async remove(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser() || !this.requireReachable()) return;
    this.setState({ isSaving: true });
    const isGone = await withProgress(this.forget());
    if (!this.isMounted) return;
    this.setState({ isSaving: false });
    if (!isGone) return void refuse('toast29');
    toastShort(MessageCatalog.t('toast28'));
    this.saved();
  }
}
