import { AppGlobals } from '../../../core/AppGlobals';
import { screen, type ViewProps } from '../../../core/Screen';
import { WebScreen, WebScreenView } from '../WebScreen';

interface WebHelpParams {
  url: string;
  title: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    WebHelp: WebHelpParams;
  }
}

/** One page that its opener names: an agreement, a tutorial. Wherever its links have led, one step back closes it. */
export class WebHelp extends WebScreen<WebHelpParams> {
  readonly start = this.params.url;

  /** Only the help centre goes back page by page. */
  override back(): void {
    const isPastStart = this.start === AppGlobals.HELP_URL && this.state.url !== this.start;
    if (isPastStart) this.history.current?.goBack();
    else super.back();
  }
}

export default screen(WebHelp, ({ screen: page }: ViewProps<WebHelp>) => <WebScreenView page={page} title={page.params.title} />);
