import { StyleSheet, View } from 'react-native';
import { ActionSheet } from '../../../components/ActionSheet';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look, theme } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { Text } from '../../../components/Text';
import { AirSystemConsts, type Codes } from '../../../cloud/AirSystemConsts';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { modeNames, NewAirSetting } from './NewAirSetting';

const { t } = MessageCatalog;
const nameOf = (names: Codes, code: number): string => (names[code] ? t(names[code]) : '');

function NewAirSettingView({ screen: page, state }: ViewProps<NewAirSetting>) {
  const { environmentTemperature, quality: { pm25, humidity }, picking } = state;
  const pickers = {
    mode: { title: t('mode'), names: modeNames, codes: page.modes, pick: (code: number) => page.pickMode(code) },
    windSpeed: { title: t('wind_speed'), names: AirSystemConsts.WIND_SPEED as Codes, codes: page.windSpeeds, pick: (code: number) => page.pickWindSpeed(code) },
  };
  const picker = picking && pickers[picking];
  return (
    <Page title={page.params.item.name} scrolls>
      <Section>
        <View style={styles.particles}>
          <Text style={styles.number}>{pm25}<Text style={styles.unit}> ug/m³</Text></Text>
          <Text style={styles.caption}>PM2.5</Text>
        </View>
        <ListRow title={t('current_room_temperature')} value={`${environmentTemperature.toFixed(1)}℃`} />
        <ListRow title={t('humidity')} value={`${humidity}%RH`} />
        <Substance page={page} title={t('formaldehyde')} name="formaldehyde" />
        <Substance page={page} title="VOC" name="voc" />
      </Section>
      <Section>
        {(['mode', 'windSpeed'] as const).map(name => (
          <ValueRow key={name} name={pickers[name].title} value={nameOf(pickers[name].names, state[name])} onPress={() => page.setState({ picking: name })} />
        ))}
        <ListRow title={t('schedule')} disabled onPress={() => undefined} />
      </Section>
      {picker && (
        <ActionSheet
          title={picker.title}
          onClose={() => page.setState({ picking: undefined })}
          actions={picker.codes.map(code => ({ name: nameOf(picker.names, code), isChosen: code === state[picking], onPress: () => picker.pick(code) }))}
        />
      )}
    </Page>
  );
}

function Substance({ page, title, name }: { page: NewAirSetting; title: string; name: 'formaldehyde' | 'voc' }) {
  const value = `${page.state.quality[name]} mg/m³`;
  if (!page.isTooHigh(name)) return <ListRow title={title} value={value} />;
  return <ListRow title={title} right={<View style={styles.warning}><Icon name="NETWORK_JINGGAO_ICON" size={16} /><Text style={{ color: theme().text.warn }}>{value}</Text></View>} />;
}

const styles = StyleSheet.create({
  particles: { alignItems: 'center', paddingVertical: 20 },
  number: { fontSize: 44, fontWeight: '300' },
  unit: { fontSize: look.text },
  warning: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  caption: { fontSize: look.small, color: look.faint },
});

export default screen(NewAirSetting, NewAirSettingView);
