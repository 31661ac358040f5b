import { useContext } from 'react';
import { Platform, type GestureResponderEvent, type TextProps } from 'react-native';
import { fontFor } from '../core/fontFor';
import { PlainText } from '../platform/plain';
import { look, OnLight, theme, themed } from './look';

/** Android draws a phone maker's own font otherwise, and cuts it off. */
const systemFont = Platform.select({ android: { fontFamily: '' } });

const usual = themed(() => ({ ...systemFont, color: theme().text.common, fontSize: look.text }));
const dark = { color: look.onAccent };

/** The toolkit lets a link within a text be clicked only; in a browser the Enter key follows it too. */
const enterKey = ({ role, onPress }: TextProps) => Platform.OS === 'web' && role === 'link' && {
  onKeyDown: (event: GestureResponderEvent & { key: string }) => event.key === 'Enter' && onPress?.(event),
};

/** A text in the theme's common colour. Its size does not follow the phone's font setting: the layouts are fixed. */
export function Text({ style, ...props }: TextProps) {
  return <PlainText allowFontScaling={false} {...props} {...enterKey(props)} style={[usual(), useContext(OnLight) && dark, fontFor(props.children), style]} />;
}
