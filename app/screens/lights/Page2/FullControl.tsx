import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { LevelEnds, LevelLine } from '../../../components/LevelLine';
import { look, panel } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { ColourButton } from '../tiles/TileView';
import type { WholeRoom } from '../tiles/types';
import type { Page2 } from './Page2';

/** Switches and dims all lights of the room at once. */
export const FullControl = memo(function FullControl({ page, whole }: { page: Page2; whole: WholeRoom }) {
  const name = MessageCatalog.t('page2_txt1');
  return (
    <View style={[styles.panel, panel(whole.allOnOff)]}>
      <View style={styles.line}>
        <Touchable role="switch" name={name} checked={whole.allOnOff} onPress={() => page.toggleAll()} style={styles.switcher}>
          <View style={styles.picture}><Icon name={whole.allOnOff ? 'LAMP_ON' : 'LAMP_OFF'} size={27} /></View>
          <Text numberOfLines={1} style={styles.name}>{name}</Text>
        </Touchable>
        {(whole.allHsl || whole.allCtl) && <ColourButton name={name} onPress={() => page.openColourOfAll()} />}
      </View>
      {whole.allLevel
        ? <LevelLine name={name} level={whole.allValue} onChange={level => page.dragAll(level)} onRelease={level => page.releaseAll(level)} />
        : <LevelEnds />}
    </View>
  );
});

const styles = StyleSheet.create({
  panel: { marginHorizontal: look.gap, marginBottom: look.gap, borderRadius: look.radius },
  line: { height: 48, flexDirection: 'row', alignItems: 'center' },
  switcher: { flex: 1, height: 48, paddingLeft: look.inset, flexDirection: 'row', alignItems: 'center' },
  picture: { width: 38 },
  name: { flex: 1 },
});
