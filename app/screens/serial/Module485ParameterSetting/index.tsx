import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { parameters } from '../parameters';
import { Module485ParameterSetting } from './Module485ParameterSetting';

function Module485ParameterSettingView({ screen: page, state: { preset, text } }: ViewProps<Module485ParameterSetting>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t(parameters[page.params.parameterType].title)} scrolls
      foot={<Button title={t('add_home_txt1')} onPress={() => page.done()} />}
    >
      <Section>
        {page.choices.map(({ value, name }) => <ListRow key={value} title={name} checked={value === preset} isSingle onPress={() => page.choose(value)} />)}
      </Section>
      {page.isRate && (
        <Section>
          <FieldRow
            name={t('customize')} value={text} placeholder={t('ble_485_tips4')} keyboardType="number-pad"
            onChangeText={typed => page.type(typed)} onSubmit={() => page.done()}
          />
        </Section>
      )}
    </Page>
  );
}

export default screen(Module485ParameterSetting, Module485ParameterSettingView);
