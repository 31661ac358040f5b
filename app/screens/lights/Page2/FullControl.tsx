import { StyleSheet, View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { look, theme } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { wholeRoomIcon } from '../tiles/pictures';
import { ColourButton, LevelLine } from '../tiles/TileView';
import type { WholeRoom } from '../tiles/types';
import type { Page2 } from './Page2';

/** Switches and dims all lights of the room at once. */
export function FullControl({ page, whole }: { page: Page2; whole: WholeRoom }) {
  const name = MessageCatalog.t('page2_txt1');
  return (
    <View style={[styles.panel, { backgroundColor: theme().button.commonBackground }]}>
      <View style={styles.line}>
        <Touchable role="switch" name={name} checked={whole.allOnOff} onPress={() => page.toggleAll()} style={styles.switcher}>
          <Icon name={wholeRoomIcon(whole)} size={27} />
          <Text numberOfLines={1} style={styles.name}>{name}</Text>
        </Touchable>
        {(whole.allHsl || whole.allCtl) && <ColourButton name={name} onPress={() => page.openColourOfAll()} />}
      </View>
      {whole.allLevel && (
        <LevelLine name={name} level={whole.allValue} onChange={level => page.dragAll(level)} onRelease={level => page.releaseAll(level)} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { marginHorizontal: look.gap, marginBottom: look.gap, borderRadius: look.radius },
  line: { height: 50, flexDirection: 'row', alignItems: 'center' },
  switcher: { flex: 1, height: 50, paddingLeft: look.inset, flexDirection: 'row', alignItems: 'center', gap: 11 },
  name: { flex: 1 },
});
