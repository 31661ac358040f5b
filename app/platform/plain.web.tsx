import { createContext, useContext, type CSSProperties, type ReactNode } from 'react';
import { StyleSheet, Text, type StyleProp, type TextProps, type TextStyle, type ViewStyle } from 'react-native';

/**
 * Renders plain HTML elements. The toolkit prepares each view for touch and measuring, and wraps each text in six components;
 * a list of lamps has hundreds of them.
 */

type Styles = StyleProp<ViewStyle | TextStyle>;

/** The toolkit's own way from styles to classes. */
const resolve = StyleSheet as unknown as (style: Styles) => [className: string, style?: CSSProperties];

const plain = { backgroundColor: 'transparent', border: '0 solid black', boxSizing: 'border-box', listStyle: 'none', margin: 0, padding: 0, position: 'relative', textDecoration: 'none' };

/** `$raw` puts all properties into one class, which any other style overrides. */
const base = StyleSheet.create({
  view$raw: {
    ...plain, alignContent: 'flex-start', alignItems: 'stretch', display: 'flex', flexBasis: 'auto', flexDirection: 'column', flexShrink: 0,
    minHeight: 0, minWidth: 0, zIndex: 0,
  } as object,
  text$raw: { ...plain, color: 'black', display: 'inline', font: '14px System', textAlign: 'start', whiteSpace: 'pre-wrap', wordWrap: 'break-word' } as object,
  oneLine: { maxWidth: '100%', overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap', wordWrap: 'normal' } as object,
  moreLines: { display: '-webkit-box', maxWidth: '100%', overflow: 'clip', textOverflow: 'ellipsis', WebkitBoxOrient: 'vertical' } as object,
});

export function PlainView({ style, children }: { style?: StyleProp<ViewStyle>; children?: ReactNode }) {
  const [className, inline] = resolve([base.view$raw, style]);
  return <div className={className} style={inline}>{children}</div>;
}

const Within = createContext(false);

/** Texts with further properties or elements, and texts within them, are rendered by the toolkit. */
export function PlainText(text: TextProps) {
  const { style, numberOfLines: lines = 0, children, allowFontScaling: _, ...more } = text;
  const isWithin = useContext(Within);
  const isPlain = typeof children === 'string' || typeof children === 'number';
  if (isWithin || !isPlain || Object.keys(more).length) return <Within value><Text {...text} /></Within>;
  const [className, inline] = resolve([base.text$raw, lines === 1 && base.oneLine, lines > 1 && [base.moreLines, { WebkitLineClamp: lines } as object], style]);
  return <div dir="auto" className={className} style={inline}>{children}</div>;
}
