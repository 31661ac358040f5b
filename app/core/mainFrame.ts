/** The main page. Its `tab` in front is known to the pages that it draws before anybody opens them; 0 until it first opens. */
export const mainFrame = { tab: 0 };
