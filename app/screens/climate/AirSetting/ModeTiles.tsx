import { StyleSheet, View } from 'react-native';
import { Card } from '../../../components/Card';
import { Icon } from '../../../components/Icon';
import { look, theme } from '../../../components/look';
import type { Choice } from '../../../components/SettingRows';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { modeIcon } from '../modes';

/** One tile per mode. A tap also switches the unit on. */
export function ModeTiles({ modes, chosen, onChoose }: { modes: readonly Choice<number>[]; chosen: number; onChoose: (mode: number) => void }) {
  const title = MessageCatalog.t('mode');
  return (
    <Card style={styles.card}>
      <Text>{title}</Text>
      <View role="radiogroup" aria-label={title} style={styles.tiles}>
        {modes.map(({ value, name }) => {
          const isChosen = value === chosen;
          const colour = isChosen ? look.onAccent : undefined;
          return (
            <Touchable key={value} role="radio" name={name} checked={isChosen} onPress={() => onChoose(value)} style={[styles.tile, isChosen && { backgroundColor: theme().button.specialBackground }]}>
              <Icon name={modeIcon(value)} size={22} color={colour} />
              <Text numberOfLines={1} style={[styles.name, isChosen && styles.chosen]}>{name}</Text>
            </Touchable>
          );
        })}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { padding: look.inset, gap: look.gap },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  tile: { flexGrow: 1, flexBasis: '45%', minHeight: 58, borderRadius: look.radius - 2, backgroundColor: look.field, alignItems: 'center', justifyContent: 'center', gap: 3 },
  name: { fontSize: 14 },
  chosen: { color: look.onAccent, fontWeight: '600' },
});
