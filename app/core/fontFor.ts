import { Platform } from 'react-native';

/** A browser's machine may lack them; the page brings them along. A text without any is drawn sooner if it doesn't name that font. */
const chineseFont = Platform.select({ web: { fontFamily: 'System, Noto Sans SC Variable' } });
export const fontFor = (text: unknown) => /[^\0-\u024f]/.test(String(text)) && chineseFont;
