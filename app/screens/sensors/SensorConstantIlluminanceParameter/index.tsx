import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Button } from '../../../components/Button';
import { DurationSheet } from '../../../components/DurationSheet';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { TextField } from '../../../components/TextField';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';

/** How the lamps are dimmed once the brightness differs from the target by `lux`. */
interface Band<Typed> {
  lux: Typed;
  /** Percent, by which they go up or down. */
  level: Typed;
  /** Milliseconds. */
  dimmingTime: number;
  dimmingInterval: number;
  /** The number of fast steps before the slow ones begin. */
  enterSlowModeTimes: Typed;
}

interface Params extends Band<string | number> {
  /** The band's name, as the user reads it. */
  type: string;
  /** Called when the page closes, by whichever way. */
  callback: (band: Band<string>) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SensorConstantIlluminanceParameter: Params;
  }
}

export class SensorConstantIlluminanceParameter extends Screen<Band<string>, Params> {
  state: Band<string> = {
    lux: String(this.params.lux), level: String(this.params.level), enterSlowModeTimes: String(this.params.enterSlowModeTimes),
    dimmingTime: this.params.dimmingTime, dimmingInterval: this.params.dimmingInterval,
  };

  protected override unmounted(): void {
    this.params.callback(this.state);
  }
}

const { t } = MessageCatalog;

interface RowProps<Field> {
  page: SensorConstantIlluminanceParameter;
  field: Field;
  name: MessageKey;
}

/** Too long a name to stand beside the number. */
const NumberSection = ({ page, field, name }: RowProps<'lux' | 'level' | 'enterSlowModeTimes'>) => (
  <Section title={t(name)}>
    <TextField
      name={t(name)} placeholder={t(name)} value={page.state[field]} isInRow keyboardType="number-pad" style={styles.field}
      onChangeText={text => page.setState({ [field]: text })}
    />
  </Section>
);

function TimeRow({ page, field, name }: RowProps<'dimmingTime' | 'dimmingInterval'>) {
  const [isOpen, setOpen] = useState(false);
  const ms = page.state[field];
  return (
    <>
      <ValueRow name={t(name)} value={BleUtil.time2Txt(ms, ['hour', 'minute', 'second', 'millsecond'])} onPress={() => setOpen(true)} />
      {isOpen && (
        <DurationSheet
          title={t(name)} ms={ms} units={['minute', 'second', 'millsecond']} onChange={chosen => page.setState({ [field]: chosen })} onClose={() => setOpen(false)}
        />
      )}
    </>
  );
}

function SensorConstantIlluminanceParameterView({ screen: page }: ViewProps<SensorConstantIlluminanceParameter>) {
  const { type } = page.params;
  const close = () => page.navigation.goBack();
  return (
    <Page title={type} scrolls foot={<Button title={t('add_home_txt1')} onPress={close} />}>
      <NumberSection page={page} field="lux" name="lux_tips1" />
      <NumberSection page={page} field="level" name="brightness_adjustment_percentage" />
      <Section>
        <TimeRow page={page} field="dimmingTime" name="dimming_time" />
        <TimeRow page={page} field="dimmingInterval" name="send_dimming_interval" />
      </Section>
      {type === t('fast_high') && <NumberSection page={page} field="enterSlowModeTimes" name="how_many_times_sent_fast_mode_enters_slow_mode" />}
    </Page>
  );
}

export default screen(SensorConstantIlluminanceParameter, SensorConstantIlluminanceParameterView);

const styles = StyleSheet.create({ field: { marginRight: look.inset - 10 } });
