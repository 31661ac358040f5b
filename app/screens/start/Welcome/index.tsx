import { Animated, Linking, ScrollView, StatusBar, StyleSheet, View } from 'react-native';
import { Background } from '../../../components/Background';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { look, theme } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { useInsets } from '../../../components/useInsets';
import { AppGlobals } from '../../../core/AppGlobals';
import { AppUpdateState } from '../../../core/AppUpdateState';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { isIos } from '../../../platform/os';
import { usePulse } from '../../../platform/pulse';
import { Welcome, type WelcomeState } from './Welcome';

interface Props {
  screen: Welcome;
  state: WelcomeState;
}

function WelcomeView({ screen: page, state }: Props) {
  const { bottom } = useInsets();
  const isBuiltInLook = AppGlobals.IS_THEME_IMAGE_LOCAL;
  return (
    <View style={styles.fill}>
      <StatusBar barStyle="light-content" backgroundColor={theme().topNavigationBar.background} />
      <Background />
      {!state.isFirst && (isBuiltInLook && (state.isSplash || state.isLeaving) ? <Splash /> : (
        <View style={[styles.fill, { paddingBottom: bottom + 24 }]}>
          <View style={styles.fill} />
          <View style={styles.logo}>
            <Icon name="LAND_LOGO" size={120} />
            <Text style={styles.brand}>{AppGlobals.APP_NAME}</Text>
          </View>
          <View style={styles.between} />
          <LoginOptions page={page} />
          <View style={styles.fill} />
          {isIos && isBuiltInLook && (
            <Touchable role="button" name={MessageCatalog.t('home_kit_model')} onPress={() => page.openHomeKit()} style={styles.homekit}>
              <Text style={styles.small}>{MessageCatalog.t('home_kit_model')}</Text>
            </Touchable>
          )}
        </View>
      ))}
      {state.isFirst ? <ConsentDialog page={page} /> : state.isUpdate && <UpgradeDialog page={page} />}
      <Dialogs page={page} state={state} />
    </View>
  );
}

function Splash() {
  const pulse = usePulse();
  return (
    <Animated.View role="img" aria-label={AppGlobals.APP_NAME} style={[styles.splash, pulse]}>
      <Icon name="LAND_LOGO" size={140} />
    </Animated.View>
  );
}

function LoginOptions({ page }: { page: Welcome }) {
  const t = MessageCatalog.t;
  return (
    <View style={styles.ways}>
      <Button title={t('login')} onPress={() => page.open('Login')} />
      <Button kind="plain" title={t('local_login')} onPress={() => page.openLocalLogin()} />
      <Button kind="plain" title={t('vr_demo')} onPress={() => page.enterVirtualHome()} />
    </View>
  );
}

function ConsentDialog({ page }: { page: Welcome }) {
  const t = MessageCatalog.t;
  return (
    <Dialog
      title={t('privacy_tips1')}
      buttons={[
        { name: t('disagree'), onPress: () => page.consent.refuse() },
        { name: t('agree_and_use'), kind: 'main', onPress: () => page.consent.agree() },
      ]}
    >
      <ScrollView style={styles.scrolled}>
        <Text style={styles.paragraph}>
          {t('privacy_tips2')}
          <Text role="link" style={[styles.paragraph, { color: theme().text.prompt }]} onPress={() => void Linking.openURL(AppGlobals.YINSI_URL)}>{t('privacy_tips3')}</Text>
          {t('privacy_tips4')}
        </Text>
      </ScrollView>
    </Dialog>
  );
}

function UpgradeDialog({ page }: { page: Welcome }) {
  const t = MessageCatalog.t;
  const { APP_CURRENT_VERSION, APP_UPDATE_VERSION, APP_UPDATE_TIPS, APP_UPDATE_FORCE } = AppUpdateState;
  return (
    <Dialog
      title={t('app_update_tips1')}
      onClose={APP_UPDATE_FORCE ? undefined : () => page.upgrade.close()}
      onConfirm={() => page.upgrade.install()}
    >
      <ScrollView style={styles.scrolled}>
        <Text style={styles.paragraph}>{`${t('current_version')} ${APP_CURRENT_VERSION}\n${t('new_version')} ${APP_UPDATE_VERSION}`}</Text>
        <Text style={[styles.paragraph, styles.tips]}>{`${t('update_tips')}\n${APP_UPDATE_TIPS.trimEnd()}`}</Text>
      </ScrollView>
    </Dialog>
  );
}

function Dialogs({ page, state }: { page: Welcome; state: WelcomeState }) {
  const t = MessageCatalog.t;
  const close = () => page.closeDialog();
  switch (state.dialog) {
    case 'localLogin':
      return (
        <Dialog
          title={t('local_login')}
          onClose={close}
          buttons={[
            { name: t('scan_it'), onPress: () => { close(); page.open('ScanQR', { tag: 'Welcome' }); } },
            { name: t('login_local'), onPress: () => page.enterAsVisitor() },
            { name: t('modal_txt3'), onPress: close },
          ]}
        />
      );
    case 'bluetoothOff':
      return <Dialog message={t('ble_state_tips1')} onClose={close} buttons={[{ name: t('close'), onPress: close }]} />;
    case 'homekitRefused':
      return (
        <Dialog
          message={t('home_kit_tips1')}
          onClose={close}
          buttons={[{ name: t('modal_txt3'), onPress: close }, { name: t('leave_for'), kind: 'main', onPress: () => { close(); QxBleApi.toAppSetting(); } }]}
        />
      );
    case 'homekitTip':
      return (
        <Dialog
          title={t('tip')}
          message={t('home_kit_tips2')}
          onClose={close}
          buttons={[{ name: t('continue'), onPress: () => { close(); page.open('Light'); } }, { name: t('login'), kind: 'main', onPress: close }]}
        />
      );
    case 'permissions':
      return (
        <Dialog closesOutside onClose={close} buttons={[{ name: t('close'), onPress: close }]}>
          {([['permission_tips1', 'permission_tips2'], ['permission_tips3', 'permission_tips4'], ['permission_tips5', 'permission_tips6']] as const).map(([title, text]) => (
            <View key={title} style={styles.note}>
              <Text style={styles.noteTitle}>{t(title)}</Text>
              <Text style={styles.small}>{t(text)}</Text>
            </View>
          ))}
        </Dialog>
      );
    default:
      return null;
  }
}

export default screen(Welcome, WelcomeView);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  splash: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  logo: { alignItems: 'center', gap: 12 },
  between: { flex: 2 },
  brand: { fontSize: 26, fontWeight: '600', letterSpacing: 1 },
  ways: { paddingHorizontal: 30, gap: 14 },
  homekit: { alignSelf: 'center', minHeight: look.touch, paddingHorizontal: 24, justifyContent: 'center', borderRadius: 22, backgroundColor: look.field },
  scrolled: { flexGrow: 0, flexShrink: 1 },
  paragraph: { lineHeight: 22 },
  tips: { marginTop: 12, color: look.faint },
  note: { paddingBottom: 14, gap: 4 },
  noteTitle: { fontWeight: '600' },
  small: { fontSize: look.small, lineHeight: 19, color: look.faint },
});
