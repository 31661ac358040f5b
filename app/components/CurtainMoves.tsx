import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { curtainMoves } from './deviceIcons';
import { Icon } from './Icon';
import { look, OnLight, panel } from './look';
import { Touchable } from './Touchable';

interface CurtainMovesProps {
  /** Name of the curtain or curtains, for the labels of the buttons. */
  name: string;
  pid: number;
  cid: number;
  onOpen: () => void;
  onStop: () => void;
  onClose: () => void;
  /** In the same line as the name. */
  isInLine?: boolean;
}

/** Buttons to open, stop and close a curtain. */
export function CurtainMoves({ name, pid, cid, onOpen, onStop, onClose, isInLine }: CurtainMovesProps) {
  const moves = [{ to: '100%', onPress: onOpen }, { to: MessageCatalog.t('pause'), onPress: onStop }, { to: '0%', onPress: onClose }];
  const isOnLight = useContext(OnLight);
  return (
    <View style={isInLine ? styles.line : styles.moves}>
      {curtainMoves(pid, cid).map((icon, i) => (
        <Touchable key={icon} role="button" name={`${name}, ${moves[i].to}`} onPress={moves[i].onPress} style={[styles.move, panel(), isInLine && styles.inLine, isOnLight && styles.onLight]}>
          <Icon name={icon} size={22} />
        </Touchable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  moves: { flexDirection: 'row', gap: look.gap, paddingHorizontal: look.inset, marginBottom: look.gap },
  line: { flexDirection: 'row', gap: 4, marginTop: 8, marginBottom: 4, marginRight: 8 },
  move: { flex: 1, height: 48, borderRadius: look.radius, alignItems: 'center', justifyContent: 'center' },
  onLight: { backgroundColor: '#FFFFFF66', borderColor: 'transparent' },
  inLine: { flex: undefined, width: look.touch, height: look.touch, borderRadius: look.touch / 2 },
});
