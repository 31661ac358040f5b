const PHONE = { width: 390, height: 844 };
const isWide = () => window.innerWidth >= 600 && window.innerHeight >= 480;

/**
 * Outweighs what the toolkit says of `body`. `transform` makes the body the ground of everything that is placed on the window.
 * Only under a clipped `html` does the body clip by itself: else the page below stands beside the app, and a phone's browser makes room for both.
 * A body that merely hides what is beside it would be scrolled there by whoever reaches for something on a page that still slides in.
 */
const css = `
html { overflow: hidden; }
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

/** On a wide browser window the app stands in the middle, in the size of a phone, and measures itself by that. */
export function standInPhoneFrame(): void {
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
