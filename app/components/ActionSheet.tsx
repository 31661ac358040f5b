import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Icon } from './Icon';
import { look, theme } from './look';
import { PopUp, PopUpGround } from './PopUp';
import { Text } from './Text';
import { Touchable } from './Touchable';
import { useInsets } from './useInsets';

interface SheetProps {
  title: string;
  onClose: () => void;
  children: ReactNode;
}

/** Slides up from the bottom of the screen; a tap outside closes it. */
export function Sheet({ title, onClose, children }: SheetProps) {
  const { bottom } = useInsets();
  return (
    <PopUp name={title} place="bottom" onClose={onClose} closesOutside>
      <PopUpGround style={[styles.sheet, { paddingBottom: bottom }]}>{children}</PopUpGround>
    </PopUp>
  );
}

export function SheetTitle({ children }: { children: string }) {
  return <Text role="heading" numberOfLines={1} style={styles.title}>{children}</Text>;
}

interface SheetAction {
  name: string;
  /** Second line, below the name. */
  explanation?: string;
  onPress: () => void;
  icon?: ReactNode;
  /** Can't be undone. */
  isWarning?: boolean;
  disabled?: boolean;
  /** For a sheet of choices: whether this one is selected. */
  isChosen?: boolean;
}

interface ActionSheetProps {
  title: string;
  actions: SheetAction[];
  onClose: () => void;
}

/** A sheet with one action per row. It closes before the chosen action runs. */
export function ActionSheet({ title, actions, onClose }: ActionSheetProps) {
  return (
    <Sheet title={title} onClose={onClose}>
      <SheetTitle>{title}</SheetTitle>
      <ScrollView style={styles.actions}>
        {actions.map(({ name, explanation, onPress, icon, isWarning, disabled, isChosen }) => (
          <Touchable
            key={name}
            role={isChosen === undefined ? 'menuitem' : 'radio'}
            name={name}
            checked={isChosen}
            disabled={disabled}
            onPress={() => {
              onClose();
              onPress();
            }}
            style={styles.action}
          >
            {icon}
            <View style={styles.words}>
              <Text numberOfLines={1} style={[styles.name, isWarning && { color: theme().text.warn }]}>{name}</Text>
              {!!explanation && <Text style={styles.explanation}>{explanation}</Text>}
            </View>
            {isChosen && <Icon name="IE_ICON_SELECT" size={20} />}
          </Touchable>
        ))}
      </ScrollView>
      <Touchable role="button" name={MessageCatalog.t('modal_txt3')} onPress={onClose} style={[styles.action, styles.cancel]}>
        <Text style={[styles.name, styles.words, styles.centred]}>{MessageCatalog.t('modal_txt3')}</Text>
      </Touchable>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  sheet: { borderTopLeftRadius: 18, borderTopRightRadius: 18, borderBottomWidth: 0, borderLeftWidth: 0, borderRightWidth: 0 },
  title: { paddingVertical: 16, paddingHorizontal: 20, fontSize: look.small, color: look.faint, textAlign: 'center' },
  actions: { flexGrow: 0, flexShrink: 1 },
  action: {
    minHeight: 54, paddingHorizontal: 20, flexDirection: 'row', alignItems: 'center', gap: 14,
    borderTopWidth: StyleSheet.hairlineWidth, borderColor: look.line,
  },
  words: { flex: 1, paddingVertical: 8 },
  name: { fontSize: 16 },
  explanation: { fontSize: look.small, lineHeight: 18, color: look.faint },
  cancel: { borderTopWidth: 8, borderColor: look.field },
  centred: { textAlign: 'center' },
});
