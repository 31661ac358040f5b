/** Phones need no frame. */
export function standInPhoneFrame(): void {}
