const DIGITS = 8;

/** The setup code that Apple Home asks for when adding a gateway. The gateway derives it from its address in the same way. */
export const homeKitCode = (btAddr: string): string =>
  String(parseInt(btAddr.replaceAll(':', ''), 16) % 10 ** DIGITS).padStart(DIGITS, '0');
