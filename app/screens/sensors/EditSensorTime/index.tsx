import { useState } from 'react';
import { Button } from '../../../components/Button';
import { DurationSheet, type DurationUnit } from '../../../components/DurationSheet';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { SensorTime } from '../pages';
import { EditSensorTime } from './EditSensorTime';

const { t } = MessageCatalog;
const SECOND = 1000;
const HOUR_S = 3600;

function OwnTime({ screen: page, state: { time } }: ViewProps<EditSensorTime>) {
  const [isOpen, setOpen] = useState(false);
  const hasHours = page.params.router === SensorTime.OFF || time >= HOUR_S;
  const units: DurationUnit[] = hasHours ? ['hour', 'minute', 'second'] : ['minute', 'second'];
  return (
    <>
      <ValueRow name={t('customize')} value={page.presets.includes(time) ? String(time) : BleUtil.time2Txt(SECOND * time, ['hour', 'minute', 'second'])} onPress={() => setOpen(true)} />
      {isOpen && <DurationSheet title={t(page.title)} ms={SECOND * time} units={units} onChange={ms => page.choose(ms / SECOND)} onClose={() => setOpen(false)} />}
    </>
  );
}

function EditSensorTimeView({ screen: page, state }: ViewProps<EditSensorTime>) {
  const { time, text } = state;
  const nameOf = (preset: number) => (page.isLux ? String(preset) : preset ? preset + t('second') : t('never'));
  return (
    <Page title={t(page.title)} scrolls foot={<Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
      <Section>
        {page.presets.map(preset => <ListRow key={preset} title={nameOf(preset)} checked={!text && preset === time} isSingle onPress={() => page.choose(preset)} />)}
      </Section>
      <Section note={page.isLux ? t('please_enter_lux') : undefined}>
        {page.isLux
          ? <FieldRow name={t('customize')} value={text} keyboardType="number-pad" onChangeText={typed => page.type(typed)} onSubmit={() => page.done()} />
          : <OwnTime screen={page} state={state} />}
      </Section>
    </Page>
  );
}

export default screen(EditSensorTime, EditSensorTimeView);
