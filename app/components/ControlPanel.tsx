import { memo, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { AppSizes } from '../core/size';
import { PlainView } from '../platform/plain';
import { Glow } from './Glow';
import { Icon, type IconName } from './Icon';
import type { Light } from './light';
import { look, OnLight, panel, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

export const CONTROL_HEIGHT = 100;

interface ControlPanelProps {
  name: string;
  icon: IconName;
  isOn: boolean;
  /** The light that the device gives while it is on. */
  light?: Omit<Light, 'isLit'>;
  isOffline?: boolean;
  /** Error text after the name. */
  fault?: string;
  /** A tap on the icon or the name toggles the device. */
  onToggle?: () => void;
  /** Opens the device's page instead of toggling it. */
  onOpen?: () => void;
  /** If only the icon toggles the device, the name opens this. */
  behindName?: { name: string; open: () => void };
  onLongPress?: () => void;
  onColour?: () => void;
  /** At the end of the first line. */
  right?: ReactNode;
  /** Controls below the first line. */
  children: ReactNode;
}

/** Tile of a lamp, a group or a curtain. While on, it glows in the colour of the light. */
export function ControlPanel({ name, icon, isOn, light, isOffline, fault, onToggle, onOpen, behindName, onLongPress, onColour, right, children }: ControlPanelProps) {
  const words = (
    <Text numberOfLines={2} style={[styles.name, isOffline && !fault && styles.offline]}>
      {name}
      {fault && <Text style={{ color: theme().text.warn }}>{fault}</Text>}
    </Text>
  );
  const title = (
    <>
      <PlainView style={styles.picture}><Icon name={icon} size={27} light={light?.colours?.[0]} /></PlainView>
      {!behindName && words}
    </>
  );
  return (
    <PlainView style={[styles.panel, panel()]}>
      <Glow {...light} isLit={isOn && !isOffline && !fault}>
        {fault && <PlainView style={styles.card}><Icon name="CARD_SHEBEI" width={AppSizes.screen.width - 2 * look.gap} height={CONTROL_HEIGHT} /></PlainView>}
        <PlainView style={styles.line}>
          {onToggle || onOpen
            ? <Touchable role={onToggle ? 'switch' : 'button'} name={name} checked={onToggle && isOn} onPress={onToggle ?? onOpen} onLongPress={onLongPress} style={behindName ? styles.alone : styles.title}>{title}</Touchable>
            : <PlainView style={styles.title}>{title}</PlainView>}
          {behindName && <Touchable role="button" name={behindName.name} onPress={behindName.open} onLongPress={onLongPress} style={styles.link}>{words}</Touchable>}
          {onColour && <ColourButton name={`${name}, ${MessageCatalog.t('page2_tips4')}`} onPress={onColour} />}
          {right}
        </PlainView>
        {children}
      </Glow>
    </PlainView>
  );
}

/** Memoised, as it doesn't depend on the lamp's state. */
const ColourButton = memo(function ColourButton({ name, onPress }: { name: string; onPress: () => void }) {
  return (
    <OnLight value={false}>
      <Touchable role="button" name={name} onPress={onPress} style={styles.button}><Icon name="CONTROL_LAMP_ICON_RGB" size={24} /></Touchable>
    </OnLight>
  );
});

const styles = StyleSheet.create({
  panel: { minHeight: CONTROL_HEIGHT, marginHorizontal: look.gap, marginBottom: look.gap, borderRadius: look.radius },
  // Covers the panel's border.
  card: { position: 'absolute', top: -1, left: -1 },
  line: { minHeight: 48, flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, minWidth: 0, height: 48, paddingLeft: look.inset, flexDirection: 'row', alignItems: 'center' },
  alone: { height: 48, paddingLeft: look.inset, justifyContent: 'center' },
  link: { flex: 1, minWidth: 0, height: 48, flexDirection: 'row', alignItems: 'center' },
  picture: { width: 38, alignItems: 'flex-start' },
  name: { flex: 1, minWidth: 0, paddingRight: look.inset, lineHeight: 20 },
  offline: { opacity: 0.5 },
  button: { width: 58, height: 48, alignItems: 'center', justifyContent: 'center' },
});
