import { useState } from 'react';
import { Button } from '../../../components/Button';
import { DurationSheet } from '../../../components/DurationSheet';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { EditRuverizSensorTime, presets } from './EditRuverizSensorTime';

const { t } = MessageCatalog;
const SECOND = 1000;

function EditRuverizSensorTimeView({ screen: page, state: { preset, own } }: ViewProps<EditRuverizSensorTime>) {
  const [isOpen, setOpen] = useState(false);
  const { name } = page.params;
  return (
    <Page title={name} scrolls foot={<Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
      <Section>
        {presets.map(time => <ListRow key={time} title={time + t('second')} checked={time === preset} isSingle onPress={() => page.choose(time)} />)}
      </Section>
      <Section>
        <ValueRow name={t('customize')} value={preset === undefined ? BleUtil.time2Txt(SECOND * own, ['hour', 'minute', 'second']) : String(preset)} onPress={() => setOpen(true)} />
      </Section>
      {isOpen && <DurationSheet title={name} ms={SECOND * own} units={['minute', 'second']} onChange={ms => page.chooseOwn(ms / SECOND)} onClose={() => setOpen(false)} />}
    </Page>
  );
}

export default screen(EditRuverizSensorTime, EditRuverizSensorTimeView);
