import { createRef, type ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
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

  /** Called by the arrow; the phone's back key calls `onBack`. */
  back(): void {
    this.navigation.goBack();
  }
}

export function WebScreenView({ page, title }: { page: WebScreen<object>; title: string }) {
  return (
    <Page title={title} onBack={() => page.back()}>
      <WebPage
        ref={page.history} url={page.start} title={title} onShow={(url, canGoBack) => page.setState({ url, canGoBack })}
        waiting={<Ground><ActivityIndicator aria-label={MessageCatalog.t('modal_txt11')} style={styles.fill} /></Ground>}
        fault={retry => <Ground><EmptyState isFault text={MessageCatalog.t('check_net')}><Button title={MessageCatalog.t('system_not_found_tips2')} onPress={retry} /></EmptyState></Ground>}
      />
    </Page>
  );
}

/** Covers the web page, which is white until it has loaded. */
const Ground = ({ children }: { children: ReactNode }) => <View style={StyleSheet.absoluteFill}><Background />{children}</View>;

const styles = StyleSheet.create({ fill: { flex: 1 } });
