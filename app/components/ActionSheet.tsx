import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useInsets } from './useInsets';
import { MessageCatalog } from '../core/MessageCatalog';
import { look, theme } from './look';
import { PopUp } from './PopUp';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface SheetProps {
  title: string;
  onClose: () => void;
  children: ReactNode;
}

/** Rises from the foot of the screen; a tap above it closes it. */
export function Sheet({ title, onClose, children }: SheetProps) {
  const { bottom } = useInsets();
  return (
    <PopUp name={title} place="bottom" onClose={onClose} closesOutside>
      <View style={[styles.sheet, { backgroundColor: theme().popupBackground, paddingBottom: bottom }]}>{children}</View>
    </PopUp>
  );
}

export interface SheetAction {
  name: string;
  onPress: () => void;
  icon?: ReactNode;
  /** It cannot be undone. */
  isWarning?: boolean;
  disabled?: boolean;
}

export interface ActionSheetProps {
  title: string;
  actions: SheetAction[];
  onClose: () => void;
}

/** What can be done with something, one action a row. Choosing closes the sheet first. */
export function ActionSheet({ title, actions, onClose }: ActionSheetProps) {
  return (
    <Sheet title={title} onClose={onClose}>
      <Text role="heading" numberOfLines={1} style={styles.title}>{title}</Text>
      <ScrollView style={styles.actions}>
        {actions.map(({ name, onPress, icon, isWarning, disabled }) => (
          <Touchable
            key={name}
            role="menuitem"
            name={name}
            disabled={disabled}
            onPress={() => {
              onClose();
              onPress();
            }}
            style={styles.action}
          >
            {icon}
            <Text numberOfLines={1} style={[styles.name, isWarning && { color: theme().text.warn }]}>{name}</Text>
          </Touchable>
        ))}
      </ScrollView>
      <Touchable role="button" name={MessageCatalog.t('modal_txt3')} onPress={onClose} style={[styles.action, styles.cancel]}>
        <Text style={styles.name}>{MessageCatalog.t('modal_txt3')}</Text>
      </Touchable>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  sheet: {
    flexShrink: 1, overflow: 'hidden', borderTopLeftRadius: 18, borderTopRightRadius: 18,
    borderWidth: StyleSheet.hairlineWidth, borderBottomWidth: 0, borderColor: look.edge,
  },
  title: { paddingVertical: 16, paddingHorizontal: 20, fontSize: look.small, color: look.faint, textAlign: 'center' },
  actions: { flexGrow: 0, flexShrink: 1 },
  action: {
    minHeight: 54, paddingHorizontal: 20, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12,
    borderTopWidth: StyleSheet.hairlineWidth, borderColor: look.line,
  },
  name: { flexShrink: 1, fontSize: 16 },
  cancel: { borderTopWidth: 8, borderColor: '#FFFFFF0D' },
});
