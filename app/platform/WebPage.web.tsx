import { createElement, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { isBackEntryOnTop, onBackKey } from './backKey.web';
import type { WebPageProps } from './WebPage';

/** An iframe doesn't report how a page was reached, so the pages are counted. */
export function WebPage({ url, title, ref, onShow, waiting }: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const opened = useRef({ pages: 0, isGoingBack: false });
  const [isLoaded, setIsLoaded] = useState(false);

  const tell = () => {
    const canGoBack = opened.current.pages > 1;
    onShow(addressIn(frame.current) ?? (canGoBack ? '' : url), canGoBack);
  };
  const onLoad = () => {
    const { pages, isGoingBack } = opened.current;
    opened.current = { pages: isGoingBack ? pages : pages + 1, isGoingBack: false };
    setIsLoaded(true);
    tell();
  };
  // The browser's own Back steps through the frame's pages without being counted. After the first page it reaches the back key.
  const pressed = useEffectEvent(() => {
    if (isBackEntryOnTop()) return;
    opened.current = { pages: 1, isGoingBack: false };
    tell();
  });
  useEffect(() => onBackKey(() => {
    pressed();
    return false;
  }), []);
  useImperativeHandle(ref, () => ({
    goBack() {
      // Counted at once: if the browser's own Back was faster, nothing loads any more, and the next step must close the screen.
      opened.current = { pages: opened.current.pages - 1, isGoingBack: true };
      tell();
      // The frame's pages lie in the history of the window around it.
      history.back();
    },
  }));

  return (
    <>
      {createElement('iframe', { ref: frame, src: url, title, onLoad, style: { width: '100%', height: '100%', border: 0, colorScheme: 'dark' } })}
      {!isLoaded && waiting}
    </>
  );
}

/** Undefined for a page of another host, whose address the browser hides. */
function addressIn(frame: HTMLIFrameElement | null): string | undefined {
  try {
    return frame?.contentWindow?.location.href;
  } catch {
    return undefined;
  }
}
