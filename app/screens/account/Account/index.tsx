import { Button } from '../../../components/Button';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { isProvider } from '../../../core/conditions';
import { storedText } from '../../../core/ConfigStore';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { logOut } from '../leaveToLogin';
import { LogOutDialog } from '../LogOutDialog';
import { maskedAccount } from '../maskedAccount';

interface State {
  phone: string;
  isProvider: boolean;
  isLeaving: boolean;
}

export class Account extends Screen<State> {
  state: State = { ...Account.read(), isLeaving: false };

  private static read(): Omit<State, 'isLeaving'> {
    const phone = storedText('phone');
    return { isProvider: isProvider(), phone: isProvider() ? phone : maskedAccount(phone) };
  }

  protected override mounted(): void {
    void HttpUtil.getCidPidInfo();
  }
}

function AccountView({ screen: page, state }: { screen: Account; state: State }) {
  const t = MessageCatalog.t;
  return (
    <Page
      title={t('account')}
      scrolls
      foot={<Button kind="warn" title={t('log_out')} onPress={() => page.setState({ isLeaving: true })} />}
    >
      <ListRow isPanel title={state.phone} icon={<Icon name="ME_ICON_USER" size={26} />} />
      <Section>
        {!state.isProvider && <ListRow title={t('account')} onPress={() => page.navigation.navigate('LogoutAccount')} />}
        {!state.isProvider && <ListRow title={t('update_pwd')} onPress={() => page.navigation.navigate('FindPwdPhone')} />}
      </Section>
      {state.isLeaving && <LogOutDialog onClose={() => page.setState({ isLeaving: false })} onConfirm={() => void logOut(page)} />}
    </Page>
  );
}

export default screen(Account, AccountView);
