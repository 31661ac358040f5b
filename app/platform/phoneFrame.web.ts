const PHONE = { width: 390, height: 844 };
const isWide = () => window.innerWidth >= 600 && window.innerHeight >= 480;

/**
 * `html > body` takes precedence over the toolkit's rule for `body`. Because of `transform`, elements with a fixed position refer
 * to the body and not to the window.
 * `html` hides its overflow so that `clip` applies to the body. Otherwise the covered page shows beside the app, and a phone's browser
 * makes room for both.
 * With `hidden` in place of `clip`, the browser would scroll the body when something gets the focus on a page that still slides in.
 * Without `scrollbar-color`, a computer's browser puts a white scrollbar beside the dark pages.
 */
const css = `
html { overflow: hidden; scrollbar-color: #FFFFFF40 transparent; }
html > body { overflow: clip; }
@media (min-width: 600px) and (min-height: 480px) {
  html { display: flex; align-items: center; justify-content: center; background: #2B2F35; }
  html > body {
    flex: none; width: ${PHONE.width}px; height: min(100vh, ${PHONE.height}px); transform: translateZ(0);
    background: #000; box-shadow: 0 24px 80px rgba(0, 0, 0, 0.5);
  }
}
@media (min-width: 600px) and (min-height: ${PHONE.height + 40}px) {
  html > body { border-radius: 28px; }
}`;

/** In a wide browser window the app is shown in the middle, in the size of a phone, and uses that size for its layout. */
export function applyPhoneFrame(): void {
  const sheet = document.createElement('style');
  sheet.textContent = css;
  document.head.append(sheet);

  const viewport = window.visualViewport;
  if (!viewport) return;
  for (const side of ['width', 'height'] as const) {
    const measure = Object.getOwnPropertyDescriptor(VisualViewport.prototype, side)!.get!;
    Object.defineProperty(viewport, side, {
      get: () => (isWide() ? Math.min(PHONE[side], measure.call(viewport) as number) : measure.call(viewport)),
    });
  }
  viewport.dispatchEvent(new Event('resize'));
}
