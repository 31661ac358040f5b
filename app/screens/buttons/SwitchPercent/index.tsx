import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { functionName, hasPercent } from '../functions';
import { SwitchPercent } from './SwitchPercent';

const { t } = MessageCatalog;

function SwitchPercentView({ screen: page, state: { preset, text } }: ViewProps<SwitchPercent>) {
  const { buttonFun } = page.params;
  return (
    <Page
      title={hasPercent(buttonFun) ? functionName(buttonFun) : t('trigger_interval')}
      scrolls
      foot={<Button title={t('add_home_txt1')} onPress={() => page.done()} />}
    >
      <Section>
        {page.presets.map(percent => <ListRow key={percent} title={`${percent}%`} checked={percent === preset} isSingle onPress={() => page.choose(percent)} />)}
      </Section>
      <Section>
        <FieldRow
          name={t('customize')} value={text} placeholder={t('please_enter_percent')}
          // A pad of digits has no minus.
          keyboardType="numbers-and-punctuation"
          onChangeText={typed => page.type(typed)} onSubmit={() => page.done()}
        />
      </Section>
    </Page>
  );
}

export default screen(SwitchPercent, SwitchPercentView);
