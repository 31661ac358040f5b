import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '../../../components/Icon';
import { Touchable } from '../../../components/Touchable';

export interface Remote {
  picture: IconName;
  height: number;
  /** The buttons of its three bands, which are equally high. */
  bands: readonly (readonly number[])[];
  /** A round button in the middle of the lowest band, over the others. */
  round?: number;
}

interface RemoteFaceProps {
  remote: Remote;
  onPress: (button: number) => void;
}

const ROUND = 64;

/** The picture of a remote, with invisible touch areas over its buttons. */
export function RemoteFace({ remote: { picture, height, bands, round }, onPress }: RemoteFaceProps) {
  const zone = (button: number, style: object = styles.zone) => (
    <Touchable key={button} role="button" name={String(button)} onPress={() => onPress(button)} style={style} />
  );
  return (
    <View style={styles.remote}>
      <Icon name={picture} size={height} />
      <View style={StyleSheet.absoluteFill}>
        {bands.map(buttons => <View key={buttons[0]} style={styles.band}>{buttons.map(button => zone(button))}</View>)}
      </View>
      {round !== undefined && zone(round, [styles.round, { bottom: height / 6 - ROUND / 2 }])}
    </View>
  );
}

const styles = StyleSheet.create({
  remote: { alignSelf: 'center', margin: 20 },
  band: { flex: 1, flexDirection: 'row' },
  zone: { flex: 1 },
  round: { position: 'absolute', alignSelf: 'center', width: ROUND, height: ROUND, borderRadius: ROUND / 2 },
});
