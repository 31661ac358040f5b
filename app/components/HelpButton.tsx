import { StyleSheet } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Icon } from './Icon';
import { look, theme } from './look';
import { Touchable } from './Touchable';

const EDGE = 16;

/** What a list leaves free at its end, so that the button covers none of it. */
export const helpButtonSpace = look.touch + 2 * EDGE;

/** In the corner of a tab: explains what stands there. */
export function HelpButton({ onPress }: { onPress: () => void }) {
  return (
    <Touchable role="button" name={MessageCatalog.t('page5_txt4')} onPress={onPress} style={[styles.button, { backgroundColor: theme().popupBackground }]}>
      <Icon name="ICON_HELP" size={28} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute', right: EDGE, bottom: EDGE, width: look.touch, height: look.touch, borderRadius: look.touch / 2,
    alignItems: 'center', justifyContent: 'center',
  },
});
