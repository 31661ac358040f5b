import { Platform, Text as ToolkitText, type TextProps } from 'react-native';
import { look, theme } from './look';

/** Android draws a phone maker's own font otherwise, and cuts it off. */
const systemFont = Platform.select({ android: { fontFamily: '' } });

/** A text in the theme's common colour. Its size does not follow the phone's font setting: the layouts are fixed. */
export function Text({ style, ...props }: TextProps) {
  return <ToolkitText allowFontScaling={false} {...props} style={[systemFont, { color: theme().text.common, fontSize: look.text }, style]} />;
}
