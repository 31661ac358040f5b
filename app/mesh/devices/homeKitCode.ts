const DIGITS = 8;

/** The code that Apple's Home asks for when it meets a gateway. The gateway makes it of its own address in the same way. */
export const homeKitCode = (btAddr: string): string =>
  String(parseInt(btAddr.replaceAll(':', ''), 16) % 10 ** DIGITS).padStart(DIGITS, '0');
