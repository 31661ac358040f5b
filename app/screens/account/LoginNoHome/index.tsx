import { StyleSheet, View } from 'react-native';
import { Background } from '../../../components/Background';
import { Button } from '../../../components/Button';
import { Icon } from '../../../components/Icon';
import { useInsets } from '../../../components/useInsets';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { askMissingPermissions } from '../../../core/permissions';
import { Screen, screen } from '../../../core/Screen';
import { leaveApp } from '../../../platform/backKey';
import { logOutAtOnce } from '../leaveToLogin';
import { LogOutDialog } from '../LogOutDialog';
import { HOME_CREATE, readUserAuthorities, UserAuthorities } from '../userAuthorities';

interface State {
  mayCreate: boolean;
  isLeaving: boolean;
}

const mayCreate = () => UserAuthorities.USER_AUTHORITIES.includes(HOME_CREATE);

/** Where a service provider lands: their account has no home of its own. */
class LoginNoHome extends Screen<State> {
  state: State = { mayCreate: mayCreate(), isLeaving: false };

  protected override mounted(): void {
    askMissingPermissions();
    void this.loadAuthorities();
    // The app may have started without internet.
    this.on('broker_back', () => void this.loadAuthorities());
  }

  private async loadAuthorities(): Promise<void> {
    const error = await readUserAuthorities();
    if (error) return toastShort(error);
    this.setState({ mayCreate: mayCreate() });
  }

  createHome(): void {
    if (AppGlobals.IS_THEME_IMAGE_LOCAL && askMissingPermissions()) return;
    this.navigation.navigate('CreateHome', { tag: 'LoginNoHome' });
  }

  override onBack(): boolean {
    leaveApp();
    return true;
  }
}

function LoginNoHomeView({ screen: page, state }: { screen: LoginNoHome; state: State }) {
  const t = MessageCatalog.t;
  const { bottom } = useInsets();
  const isBuiltInLook = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const offersHome = state.mayCreate || !isBuiltInLook;
  return (
    <View style={styles.fill}>
      <Background />
      <View style={styles.logo}><Icon name="LAND_LOGO" size={120} /></View>
      <View style={[styles.buttons, { paddingBottom: bottom + 30 }]}>
        {offersHome && <Button title={t('create_home_btn')} onPress={() => page.createHome()} />}
        <Button kind={offersHome ? 'plain' : 'primary'} title={t('Connect_existing_systems')} onPress={() => page.navigation.navigate('Main', { tag: 'LoginNoHome' })} />
        {isBuiltInLook && (
          <>
            <Button kind="plain" title={t('project_management')} onPress={() => page.navigation.navigate('ProjectManagement', { type: 'remote', tag: 'LoginNoHome' })} />
            <Button kind="warn" title={t('log_out')} onPress={() => page.setState({ isLeaving: true })} />
          </>
        )}
      </View>
      {state.isLeaving && <LogOutDialog onClose={() => page.setState({ isLeaving: false })} onConfirm={() => logOutAtOnce(page.navigation)} />}
    </View>
  );
}

export default screen(LoginNoHome, LoginNoHomeView);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  logo: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  buttons: { paddingHorizontal: 30, gap: 14 },
});
