import { useImperativeHandle, useRef, type ReactElement, type Ref } from 'react';
import { WebView } from 'react-native-webview';

/** The pages that were opened one after another. */
export interface WebHistory {
  goBack(): void;
}

export interface WebPageProps {
  url: string;
  ref: Ref<WebHistory>;
  /** Each time another page shows. Its address is empty where it cannot be told. */
  onShow: (url: string, canGoBack: boolean) => void;
  /** Covers the place of a page that is still to come. */
  waiting: ReactElement;
  /** In place of a page that doesn't come. A browser shows its own. */
  fault: (retry: () => void) => ReactElement;
}

/** A page of the web, with what its links lead to: dark, like the app, where the page or the phone can make it so. */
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
