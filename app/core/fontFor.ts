import { Platform } from 'react-native';

/** Chinese fonts, which the web page includes, as the computer may lack them. Other texts render faster if they don't name the font. */
const chineseFont = Platform.select({ web: { fontFamily: 'System, Noto Sans SC Variable' } });
export const fontFor = (text: unknown) => /[^\0-\u024f]/.test(String(text)) && chineseFont;
