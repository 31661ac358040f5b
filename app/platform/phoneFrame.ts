/** Phones need no frame. */
export function applyPhoneFrame(): void {}
