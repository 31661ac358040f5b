import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LabelledField } from '../../account/AccountForm';
import { AddHome, PASSWORD_LENGTH } from './AddHome';

function AddHomeView({ screen: page, state: { name, password, rooms, isAdding } }: ViewProps<AddHome>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('add_home_title')} scrolls foot={<Button title={t('add_home_txt1')} isBusy={isAdding} onPress={() => void page.add()} />}>
      <View style={styles.fields}>
        <LabelledField label={t('add_home_txt2')} value={name} placeholder={t('add_home_txt3')} onChangeText={text => page.setState({ name: text })} />
        <LabelledField
          label={t('add_home_txt4')} value={password} placeholder={t('add_home_txt5')} secret maxLength={PASSWORD_LENGTH} autoComplete="off"
          onChangeText={text => page.setState({ password: text })}
        />
      </View>
      <Section title={t('add_home_txt6')}>
        {rooms.map(room => <ListRow key={room.name} title={room.name} checked={room.checked} onPress={() => page.toggle(room.name)} />)}
      </Section>
    </Page>
  );
}

export default screen(AddHome, AddHomeView);

const styles = StyleSheet.create({
  fields: { paddingHorizontal: 24, paddingTop: 20, gap: 18 },
});
