import { createRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Background } from '../../components/Background';
import { Button } from '../../components/Button';
import { EmptyState } from '../../components/EmptyState';
import { Page } from '../../components/Page';
import { MessageCatalog } from '../../core/MessageCatalog';
import { Screen } from '../../core/Screen';
import { WebPage, type WebHistory } from '../../platform/WebPage';

interface State {
  /** The page that shows now; empty while that is unknown. */
  url: string;
  canGoBack: boolean;
}

/** Pages of the help host. */
export abstract class WebScreen<Params extends object> extends Screen<State, Params> {
  state: State = { url: '', canGoBack: false };
  readonly history = createRef<WebHistory>();

  /** The page that shows first. */
  abstract readonly start: string;

  /** The arrow. The phone's back key asks `onBack`. */
  back(): void {
    this.navigation.goBack();
  }
}

export function WebScreenView({ page, title }: { page: WebScreen<object>; title: string }) {
  return (
    <Page title={title} onBack={() => page.back()}>
      <WebPage ref={page.history} url={page.start} onShow={(url, canGoBack) => page.setState({ url, canGoBack })} fault={retry => <Fault retry={retry} />} />
    </Page>
  );
}

function Fault({ retry }: { retry: () => void }) {
  const { t } = MessageCatalog;
  return (
    <View style={StyleSheet.absoluteFill}>
      <Background />
      <EmptyState isFault text={t('check_net')}><Button title={t('system_not_found_tips2')} onPress={retry} /></EmptyState>
    </View>
  );
}
