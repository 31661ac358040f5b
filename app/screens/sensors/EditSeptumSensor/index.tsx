import { Section } from '../../../components/Section';
import { ToggleRow, ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ask, write } from '../../../mesh/control/ask';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';
import { type Parameter, sensorOf, type Values } from './parameters';

declare module '../../../core/routes' {
  interface RouteParams {
    EditSeptumSensor: { btAddr: string; pid: number; cid: number };
  }
}

export class EditSeptumSensor extends SettingScreen<Values, { btAddr: string; pid: number; cid: number }> {
  readonly sensor = sensorOf(this.params.pid, this.params.cid);

  protected read = () => ask(this.btAddr, this.sensor.setting);
  protected write = (values: Values) => write(this.btAddr, this.sensor.setting, values);

  choose({ field, name, scale = 1 }: Parameter): void {
    const { pid, cid } = this.params;
    this.navigation.navigate('SeptumSensorSetting', {
      title: MessageCatalog.t(name),
      value: (this.state.value?.[field] ?? 0) / scale,
      pid, cid,
      callback: value => this.change({ [field]: Math.round(value * scale) }),
    });
  }
}

function EditSeptumSensorView({ screen: page, state: { value: present } }: ViewProps<EditSeptumSensor>) {
  const t = MessageCatalog.t;
  const row = (parameter: Parameter) => {
    const { field, name, values, text = String } = parameter;
    return values
      ? <ValueRow key={field} name={t(name)} value={present && text(present[field])} onPress={() => page.choose(parameter)} />
      : <ToggleRow key={field} name={t(name)} isOn={present && present[field] === 1} onChange={isOn => page.change({ [field]: isOn ? 1 : 0 })} />;
  };
  const { parameters } = page.sensor;
  return (
    <SettingPage page={page} title={t('sensing_parameter_configuration')}>
      <Section>{parameters.filter(({ note }) => !note).map(row)}</Section>
      {parameters.map(parameter => parameter.note && <Section key={parameter.field} note={t(parameter.note).trim()}>{row(parameter)}</Section>)}
    </SettingPage>
  );
}

export default screen(EditSeptumSensor, EditSeptumSensorView);
