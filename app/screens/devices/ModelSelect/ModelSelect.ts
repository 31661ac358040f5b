import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { panelModelName } from '../../panels/panelModels';
import { sensitivities } from '../../sensors/SensorIdentity';

interface Choice {
  /** A product, or the index of a sensitivity; -1 while unknown. */
  model: number;
  cid: number;
  callback(model: number): void;
}

interface PanelOrSensor extends Choice {
  tag: 'SwitchSetting' | 'EditSensor' | 'EditSensorNew';
}

interface Driver extends Choice {
  tag: 'DeviceSetting';
  controlId: string;
  index: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ModelSelect: PanelOrSensor | Driver;
  }
}

const { t } = MessageCatalog;

/** The product that a panel runs as, or the sensitivity of a sensor. The page that opened this one sends it. */
export class ModelSelect extends Screen<{ chosen: number }, PanelOrSensor> {
  private readonly isPanel = this.params.tag === 'SwitchSetting';
  readonly title = t(this.isPanel ? 'mode' : 'sensor_sensitivity');
  readonly choices = this.isPanel ? this.models() : sensitivities.map(({ name }, value) => ({ value, name: t(name) }));
  state = { chosen: this.params.model };

  private models() {
    const { model, cid } = this.params;
    return DeviceFunctionByPidCidUtil.getConvertibleProductIds(model, cid)
      .map(value => ({ value, name: panelModelName(value, cid) ?? t('model_switch1') }));
  }

  done(): void {
    const { chosen } = this.state;
    if (!this.choices.some(({ value }) => value === chosen)) return void refuse('toast9');
    this.params.callback(chosen);
    this.navigation.goBack();
  }
}
