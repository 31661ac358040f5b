import { useContext } from 'react';
import { Platform, type GestureResponderEvent, type TextProps } from 'react-native';
import { fontFor } from '../core/fontFor';
import { PlainText } from '../platform/plain';
import { look, OnLight, theme, themed } from './look';

/** Otherwise Android uses the phone maker's own font and cuts it off. */
const systemFont = Platform.select({ android: { fontFamily: '' } });

const usual = themed(() => ({ ...systemFont, color: theme().text.common, fontSize: look.text }));
const dark = { color: look.onAccent };

/** In React Native, links within a text react to clicks only. In a browser, the Enter key follows them too. */
const enterKey = ({ role, onPress }: TextProps) => Platform.OS === 'web' && role === 'link' && {
  onKeyDown: (event: GestureResponderEvent & { key: string }) => event.key === 'Enter' && onPress?.(event),
};

/** Text in the theme's default colour. Ignores the phone's font size setting, as the layouts are fixed. */
export function Text({ style, ...props }: TextProps) {
  return <PlainText allowFontScaling={false} {...props} {...enterKey(props)} style={[usual(), useContext(OnLight) && dark, fontFor(props.children), style]} />;
}
