import { StyleSheet } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Icon } from './Icon';
import { look, theme } from './look';
import { Touchable } from './Touchable';

const EDGE = 16;

/** Space at the end of a list, so that the button covers no row. */
export const helpButtonSpace = look.touch + 2 * EDGE;

/** Button in the corner of a tab that explains its content. */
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
