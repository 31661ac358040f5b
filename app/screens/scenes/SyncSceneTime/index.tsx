import { StyleSheet } from 'react-native';
import { Button } from '../../../components/Button';
import { deviceIcon } from '../../../components/deviceIcons';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { useUnits } from '../../../mesh/devices/useUnits';
import { keyOf, type Target, targetState } from '../../choice/targets';
import { SyncSceneTime } from './SyncSceneTime';

const { t } = MessageCatalog;

function SyncSceneTimeView({ screen: page, state: { chosen } }: ViewProps<SyncSceneTime>) {
  const { chooseData } = page.params;
  return (
    <Page title={t('sync')} foot={chooseData.length > 0 && <Button title={t('modal_txt2')} onPress={() => void page.confirm()} />}>
      <LongSection
        items={chooseData}
        keyOf={keyOf}
        nameOf={({ name }) => name}
        empty={<EmptyState />}
        renderRow={item => (
          <ListRow title={item.name} checked={chosen.has(keyOf(item))} onPress={() => page.choose(item)} left={<Picture target={item} onPress={() => page.find(item)} />} />
        )}
      />
    </Page>
  );
}

/** The icon is lit while the lamp is on. */
function Picture({ target, onPress }: { target: Target; onPress: () => void }) {
  const { onOff } = useUnits(targetState, target);
  return (
    <Touchable role="button" name={`${t('find_light_mode')}, ${target.name}`} onPress={onPress} style={styles.picture}>
      <Icon name={deviceIcon({ ...target, onOff })!} size={24} />
    </Touchable>
  );
}

const styles = StyleSheet.create({ picture: { width: 54, minHeight: look.row, alignItems: 'center', justifyContent: 'center' } });

export default screen(SyncSceneTime, SyncSceneTimeView);
