import type { MessageKey } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { awaitProduct } from '../../../home/sync/changedProducts';
import { ask, write } from '../../../mesh/control/ask';
import { driverProduct, pinAssignment } from '../../../mesh/frames/lamps';
import { SettingScreen } from '../../SettingScreen';
import { resetFade, saveModel } from '../changeModel';
import { lightModels } from '../lightModels';

type Model = typeof driverProduct.unset;

/** The product that a driver runs as. */
export class LightModel extends SettingScreen<Model, Extract<ParamsOf<'ModelSelect'>, { tag: 'DeviceSetting' }>> {
  readonly choices = lightModels(this.params.model, this.params.cid).map(({ pid: value, name }) => ({ value, name }));
  /** Drivers whose wiring can't be changed don't answer. */
  private wiring?: Promise<typeof pinAssignment.unset | undefined>;
  private pins: number[] = [];

  protected async read(): Promise<Model | undefined> {
    this.wiring = ask(this.btAddr, pinAssignment);
    const reported = await ask(this.btAddr, driverProduct);
    // In the virtual experience, only a model that was chosen there is known.
    return reported && { pid: reported.pid || this.params.model };
  }

  protected async write(model: Model): Promise<boolean> {
    const { btAddr } = this;
    this.pins = (await this.wiring)?.wiring.factory ?? [];
    // Another model uses other outputs, so the factory wiring is restored first.
    if (this.pins.length && !(await write(btAddr, pinAssignment, { pins: this.pins }))) return false;
    awaitProduct(btAddr, model.pid);
    return write(btAddr, driverProduct, model);
  }

  protected override fault = ({ pid }: Model): MessageKey | undefined => (this.choices.some(({ value }) => value === pid) ? undefined : 'toast9');

  protected override accepted({ pid }: Model): void {
    const { btAddr, params: { index, callback } } = this;
    resetFade(btAddr, index);
    void saveModel(btAddr, index, pid);
    callback(pid);
  }

  override copy(): void {
    const { pins: pinData, params: { controlId, index, cid }, state: { value } } = this;
    this.navigation.navigate('SyncLightSetting', { router: 'ModelSelect', controlId, index, cid, pid: value!.pid, pinData });
  }
}
