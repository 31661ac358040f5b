import { FieldRow } from '../../../components/FieldRow';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { type Parameter, parameters, parameterText } from '../parameters';
import { Module485Parameter } from './Module485Parameter';

function Module485ParameterView({ screen: page, state: { value: { name, line } } }: ViewProps<Module485Parameter>) {
  const { t } = MessageCatalog;
  return (
    <SettingPage page={page} action="save" title={t('parameter_configuration')}>
      <Section>
        <FieldRow name={t('switch_name')} value={name} placeholder={t('edit_name')} onChangeText={typed => page.change({ name: typed })} />
      </Section>
      <Section>
        {(Object.keys(parameters) as Parameter[]).map(parameter => (
          <ValueRow
            key={parameter} name={t(parameters[parameter].title)} value={line && parameterText(parameter, line[parameter])}
            onPress={() => page.open(parameter)}
          />
        ))}
      </Section>
    </SettingPage>
  );
}

export default screen(Module485Parameter, Module485ParameterView);
