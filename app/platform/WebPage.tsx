import { useImperativeHandle, useRef, type ReactElement, type Ref } from 'react';
import { WebView } from 'react-native-webview';

/** Leads back through the pages that were opened. */
export interface WebHistory {
  goBack(): void;
}

export interface WebPageProps {
  url: string;
  /** What a screen reader calls the page in a browser. */
  title: string;
  ref: Ref<WebHistory>;
  /** Called for each page that is shown. `url` is empty if the platform can't read it. */
  onShow: (url: string, canGoBack: boolean) => void;
  /** Shown until the page has loaded. */
  waiting: ReactElement;
  /** Shown if the page can't be loaded. Browsers show an error page of their own. */
  fault: (retry: () => void) => ReactElement;
}

/** Shows a web page and the pages that it links to, in dark colours if the page or the phone supports that. */
export function WebPage({ url, ref, onShow, waiting, fault }: WebPageProps) {
  const view = useRef<WebView>(null);
  useImperativeHandle(ref, () => ({ goBack: () => view.current?.goBack() }), []);
  return (
    <WebView
      ref={view}
      source={{ uri: url, headers: { 'Cache-Control': 'no-cache' } }}
      startInLoadingState
      forceDarkOn
      renderLoading={() => waiting}
      allowsInlineMediaPlayback
      renderError={() => fault(() => view.current?.reload())}
      onNavigationStateChange={shown => onShow(shown.url, shown.canGoBack)}
    />
  );
}
