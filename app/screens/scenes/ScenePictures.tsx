import { StyleSheet, View } from 'react-native';
import { Icon } from '../../components/Icon';
import { look, panel, theme } from '../../components/look';
import { Section } from '../../components/Section';
import { Touchable } from '../../components/Touchable';
import { iconLists } from '../../core/iconFiles';
import { MessageCatalog } from '../../core/MessageCatalog';

/** Without the last two icons, which belong to "all on" and "all off". */
const PICTURES = 12;

/** A choice of icons for a scene. */
export function ScenePictures({ chosen, onChoose }: { chosen: number; onChoose: (icon: number) => void }) {
  const name = MessageCatalog.t('scene_icon');
  return (
    <Section title={name}>
      <View role="radiogroup" aria-label={name} style={styles.pictures}>
        {Array.from({ length: PICTURES }, (_, icon) => {
          const isChosen = icon === chosen;
          return (
            <View key={icon} style={styles.cell}>
              <Touchable
                role="radio" name={`${name} ${icon + 1}`} checked={isChosen} onPress={() => onChoose(icon)}
                style={[styles.picture, panel(), isChosen && { borderColor: theme().text.prompt }]}
              >
                <Icon name={scenePicture(icon, isChosen)} size={30} />
              </Touchable>
            </View>
          );
        })}
      </View>
    </Section>
  );
}

export const scenePicture = (icon: number, isChosen = false) => (isChosen ? iconLists.EDIT_SCENE_ICON_PRE : iconLists.EDIT_SCENE_ICON_NOR)[icon];

const styles = StyleSheet.create({
  pictures: { flexDirection: 'row', flexWrap: 'wrap', padding: look.gap / 2 },
  cell: { width: '25%', padding: look.gap / 2 },
  picture: { height: 64, borderRadius: look.radius, alignItems: 'center', justifyContent: 'center' },
});
