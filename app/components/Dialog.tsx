import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { look, theme } from './look';
import { PopUp, PopUpGround } from './PopUp';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface DialogButton {
  name: string;
  onPress: () => void;
  /** `main`: the purpose of the dialog. `warn`: can't be undone. */
  kind?: 'main' | 'warn' | 'plain';
  disabled?: boolean;
}

export interface DialogProps {
  title?: string;
  message?: string;
  /** Fields, lists or pictures between the message and the buttons. */
  children?: ReactNode;
  /** Called by "Cancel" and the back key. */
  onClose?: () => void;
  /** Called by "Confirm". */
  onConfirm?: () => void;
  /** Replace "Cancel" and "Confirm". */
  buttons?: DialogButton[];
  /** Confirming can't be undone. */
  isWarning?: boolean;
  closesOutside?: boolean;
}

/** A modal dialog. Render it only while it is open. */
export function Dialog({ title, message, children, onClose, onConfirm, buttons, isWarning = false, closesOutside }: DialogProps) {
  const shown = buttons ?? [
    ...(onClose ? [{ name: MessageCatalog.t('modal_txt3'), onPress: onClose }] : []),
    ...(onConfirm ? [{ name: MessageCatalog.t('modal_txt2'), onPress: onConfirm, kind: isWarning ? 'warn' as const : 'main' as const }] : []),
  ];

  return (
    <PopUp name={title ?? message ?? ''} place="centre" onClose={onClose} closesOutside={closesOutside}>
      <PopUpGround style={styles.card}>
        {!!title && <Text role="heading" style={styles.title}>{title}</Text>}
        {!!message && (
          <ScrollView style={[styles.messagePlace, !!children && styles.aboveOthers]} contentContainerStyle={title ? styles.messageBelow : styles.messageAlone}>
            <Text style={title ? styles.detail : styles.message}>{message}</Text>
          </ScrollView>
        )}
        {children && <View style={styles.children}>{children}</View>}
        {shown.length > 0 ? <Buttons buttons={shown} /> : <View style={styles.foot} />}
      </PopUpGround>
    </PopUp>
  );
}

/** Up to two buttons side by side, more below one another. */
function Buttons({ buttons }: { buttons: DialogButton[] }) {
  const { text } = theme();
  const colours = { main: text.prompt, warn: text.warn, plain: text.common };
  const isRow = buttons.length <= 2;
  return (
    <View style={[styles.buttons, isRow && styles.row]}>
      {buttons.map(({ name, onPress, kind = 'plain', disabled }, index) => (
        <Touchable
          key={name}
          role="button"
          name={name}
          onPress={onPress}
          disabled={disabled}
          style={[styles.button, isRow && styles.half, index > 0 && (isRow ? styles.besideOther : styles.belowOther)]}
        >
          <Text numberOfLines={2} style={[styles.buttonText, { color: colours[kind], fontWeight: kind === 'plain' ? '400' : '600' }]}>
            {name}
          </Text>
        </Touchable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { width: '100%', maxWidth: 400, alignSelf: 'center', borderRadius: 14 },
  title: { paddingTop: 22, paddingHorizontal: 20, fontSize: look.title, fontWeight: '600', textAlign: 'center' },
  messagePlace: { flexGrow: 0, flexShrink: 1 },
  // A long list below the message shrinks, not the message.
  aboveOthers: { flexShrink: 0, maxHeight: 200 },
  messageBelow: { paddingTop: 8, paddingHorizontal: 20 },
  messageAlone: { paddingTop: 24, paddingHorizontal: 20 },
  message: { fontSize: 16, lineHeight: 23, textAlign: 'center' },
  detail: { lineHeight: 21, textAlign: 'center', color: look.faint },
  children: { flexShrink: 1, paddingTop: 16, paddingHorizontal: 20 },
  row: { flexDirection: 'row' },
  buttons: { marginTop: 22, borderTopWidth: StyleSheet.hairlineWidth, borderColor: look.line },
  button: { minHeight: 50, paddingHorizontal: 12, alignItems: 'center', justifyContent: 'center' },
  half: { flex: 1 },
  belowOther: { borderTopWidth: StyleSheet.hairlineWidth, borderColor: look.line },
  besideOther: { borderLeftWidth: StyleSheet.hairlineWidth, borderColor: look.line },
  foot: { height: 12 },
  buttonText: { fontSize: 16, textAlign: 'center' },
});
