import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { CheckBox } from '../../components/CheckBox';
import { FieldButton } from '../../components/FieldButton';
import { Icon } from '../../components/Icon';
import { look, theme } from '../../components/look';
import { Page } from '../../components/Page';
import { Text } from '../../components/Text';
import { TextField, type TextFieldProps } from '../../components/TextField';
import { Touchable } from '../../components/Touchable';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { Navigator } from '../../core/Screen';

/** A page of the account: the logo or two lines of text above a form. */
export function AccountForm({ title, heading, hint, children }: { title: string; heading?: string; hint?: string; children: ReactNode }) {
  return (
    <Page title={title} scrolls>
      <View style={styles.form}>
        {heading ? (
          <View style={styles.heading}>
            <Text role="heading" style={styles.title}>{heading}</Text>
            {!!hint && <Text style={styles.hint}>{hint}</Text>}
          </View>
        ) : (
          <View style={styles.logo}><Icon name="LAND_LOGO" size={72} /></View>
        )}
        {children}
      </View>
    </Page>
  );
}

export function LabelledField({ label, ...field }: { label: string } & Omit<TextFieldProps, 'name'>) {
  return (
    <View style={styles.field}>
      <Text style={styles.label}>{label}</Text>
      <TextField name={label} {...field} />
    </View>
  );
}

/** Right end of a code field: the button that requests a code, or the seconds until it returns. */
export function SendCode({ secondsLeft, onPress }: { secondsLeft?: number; onPress: () => void }) {
  if (secondsLeft !== undefined) return <Text style={styles.seconds}>{`${secondsLeft}s`}</Text>;
  return <FieldButton name={MessageCatalog.t('send_code')} onPress={onPress} />;
}

export function Consent({ checked, onPress, navigation }: { checked: boolean; onPress: () => void; navigation: Navigator }) {
  const t = MessageCatalog.t;
  const link = (text: string, url: string, title: string) => (
    <Text role="link" style={[styles.small, { color: theme().text.prompt }]} onPress={() => navigation.navigate('WebHelp', { url, title })}>{text}</Text>
  );
  return (
    <View style={styles.consent}>
      <CheckBox name={t('register_tip2')} checked={checked} onPress={onPress} />
      <Text onPress={onPress} style={[styles.small, styles.terms]}>
        {t('register_tip2')}
        {link(t('register_tip3'), AppGlobals.USER_URL, t('about_us_btn1'))}
        {t('register_tip4')}
        {link(t('register_tip5'), AppGlobals.YINSI_URL, t('about_us_btn2'))}
      </Text>
    </View>
  );
}

export function TextLink({ title, onPress }: { title: string; onPress: () => void }) {
  return (
    <Touchable role="link" name={title} onPress={onPress} style={styles.link}>
      <Text style={{ color: theme().text.prompt }}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  form: { flexGrow: 1, paddingHorizontal: 24, paddingBottom: 24, gap: 18 },
  logo: { alignItems: 'center', paddingTop: 20, paddingBottom: 12 },
  heading: { paddingTop: 32, paddingBottom: 14, gap: 8 },
  title: { fontSize: 24, fontWeight: '600' },
  hint: { color: look.faint, lineHeight: 21 },
  field: { gap: 8 },
  label: { fontSize: look.small, color: look.faint },
  small: { fontSize: look.small, lineHeight: 19 },
  seconds: { minWidth: 60, paddingRight: 14, textAlign: 'right', color: look.faint },
  consent: { flexDirection: 'row', alignItems: 'center', marginLeft: -12 },
  terms: { flex: 1, color: look.faint },
  link: { minHeight: look.touch, justifyContent: 'center' },
});
