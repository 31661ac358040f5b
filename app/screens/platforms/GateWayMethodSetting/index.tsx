import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { Section } from '../../../components/Section';
import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { BY_CABLE, BY_WIFI, GateWayMethodSetting } from './GateWayMethodSetting';

/** As long as Wi-Fi allows; together they fit into one frame. */
const LONGEST_NAME = 32;
const LONGEST_PASSWORD = 63;

function GateWayMethodSettingView({ screen: page, state: { value: { networkType, ssid, password } } }: ViewProps<GateWayMethodSetting>) {
  const { t } = MessageCatalog;
  const isTipOpen = useObservable(page.isTipOpen);
  const choices = [...(page.hasCable ? [{ value: BY_CABLE, name: t('wired') }] : []), { value: BY_WIFI, name: t('wifi') }];
  const close = () => page.isTipOpen.set(false);
  return (
    <SettingPage page={page} title={t('connection_method')}>
      <Choices choices={choices} chosen={networkType} onChoose={chosen => page.choose(chosen)} />
      {networkType === BY_WIFI && (
        <Section>
          <FieldRow name={t('wifi_name')} placeholder={t('modal_txt7')} value={ssid} maxLength={LONGEST_NAME} onChangeText={text => page.change({ ssid: text })} />
          <FieldRow name={t('wifi_password')} placeholder={t('please_input_pwd')} secret value={password} maxLength={LONGEST_PASSWORD} onChangeText={text => page.change({ password: text })} />
        </Section>
      )}
      {isTipOpen && <Dialog message={t('gate_way_method_tips1')} onClose={close} buttons={[{ name: t('close'), onPress: close }]} />}
    </SettingPage>
  );
}

export default screen(GateWayMethodSetting, GateWayMethodSettingView);
