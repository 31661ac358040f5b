import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { AppSizes } from '../core/size';
import { Icon, type IconName } from './Icon';
import { look, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';
import { useInsets } from './useInsets';

export interface NavBarProps {
  title: string;
  /** Shows a back arrow. */
  onBack?: () => void;
  /** Replaces the back arrow. */
  left?: ReactNode;
  /** One or more `NavButton`s. */
  right?: ReactNode;
  onTitlePress?: () => void;
  /** Dims the title, because what it names can't be reached now. */
  isTitleFaint?: boolean;
  /** Next to the title, such as the arrow of a title that opens a list. */
  titleIcon?: IconName;
}

export function NavBar({ title, onBack, left, right, onTitlePress, isTitleFaint, titleIcon }: NavBarProps) {
  const { background, text } = theme().topNavigationBar;
  const { top } = useInsets();
  const heading = (
    <>
      <Text role="heading" numberOfLines={2} style={[styles.title, title.length > LONG_TITLE && styles.longTitle, { color: text }, isTitleFaint && styles.faint]}>{title}</Text>
      {titleIcon && <View style={styles.titleIcon}><Icon name={titleIcon} size={13} /></View>}
    </>
  );

  return (
    <View style={{ backgroundColor: background, paddingTop: top }}>
      <View style={styles.bar}>
        <View style={styles.side}>
          <View style={styles.end}>
            {left ?? (onBack && (
              <Touchable role="button" name={MessageCatalog.t('back')} onPress={onBack} style={styles.back}>
                <Icon name="ARROW_ICON_LEFT" size={24} />
              </Touchable>
            ))}
          </View>
        </View>
        {onTitlePress ? (
          <Touchable role="button" name={title} onPress={onTitlePress} style={styles.middle}>{heading}</Touchable>
        ) : (
          <View style={styles.middle}>{heading}</View>
        )}
        <View style={[styles.side, styles.right]}>
          <View style={[styles.end, styles.right]}>{right}</View>
        </View>
      </View>
    </View>
  );
}

interface NavButtonProps {
  name: string;
  /** Replaces the name. */
  icon?: IconName;
  onPress: () => void;
  disabled?: boolean;
}

/** A button at either end of the navigation bar: a word such as "Done", or an icon. */
export function NavButton({ name, icon, onPress, disabled }: NavButtonProps) {
  return (
    <Touchable role="button" name={name} onPress={onPress} disabled={disabled} style={styles.button}>
      {icon ? <Icon name={icon} size={22} /> : (
        <Text numberOfLines={2} style={[styles.word, { color: theme().text.prompt }]}>{name}</Text>
      )}
    </Touchable>
  );
}

/** Number of letters that fit between the two ends; a longer title takes two lines. */
const LONG_TITLE = Math.floor((AppSizes.screen.width - 128) / 9.3);

const styles = StyleSheet.create({
  bar: { height: 48, flexDirection: 'row', alignItems: 'center' },
  side: { flexGrow: 1, flexShrink: 0, flexDirection: 'row' },
  // Both ends have the same minimum width, so that a single button doesn't push the title off centre.
  end: { minWidth: 64, flexDirection: 'row', alignItems: 'center' },
  right: { justifyContent: 'flex-end' },
  middle: { flexShrink: 1, minHeight: look.touch, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  title: { flexShrink: 1, fontSize: look.title, fontWeight: '600', textAlign: 'center' },
  longTitle: { fontSize: 15, lineHeight: 20 },
  titleIcon: { flexShrink: 0 },
  faint: { opacity: 0.5 },
  back: { width: 52, height: 48, alignItems: 'center', justifyContent: 'center' },
  word: { maxWidth: 92, fontWeight: '600', textAlign: 'center' },
  button: { minWidth: look.touch, height: 48, paddingHorizontal: 12, alignItems: 'center', justifyContent: 'center' },
});
