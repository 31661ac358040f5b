import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { settings } from '../../../core/settings';
import { WebScreen, WebScreenView } from '../WebScreen';

interface HelpParams {
  /** The page has closed. */
  callback: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    Help: HelpParams;
  }
}

/** The help centre. Both the arrow and the back key first go back through its pages. */
export class Help extends WebScreen<HelpParams> {
  readonly start = settings.helpUrl + (MessageCatalog.locale.includes('zh') ? 'skyfernhelp/index.html' : 'skyfern');

  protected override mounted(): void {
    AppGlobals.HELP_URL = this.start;
  }

  override onBack(): boolean {
    const { canGoBack } = this.state;
    if (canGoBack) this.history.current?.goBack();
    return canGoBack;
  }

  protected override unmounted(): void {
    this.params.callback();
  }
}

export default screen(Help, ({ screen: page }: ViewProps<Help>) => <WebScreenView page={page} title={MessageCatalog.t('page5_txt4')} />);
