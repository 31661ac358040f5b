/** Phones need none. */
export function standInPhoneFrame(): void {}
