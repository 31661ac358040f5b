import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { FoundDevices } from '../../adding/FoundDevices';
import { sceneName } from '../../scenes/SceneTiles';
import { PaldrixSystemDetails } from './PaldrixSystemDetails';

function PaldrixSystemDetailsView({ screen: page, state: { gateway, scenes, isDeleting } }: ViewProps<PaldrixSystemDetails>) {
  const { t } = MessageCatalog;
  const { adding } = page;
  const { step } = useObservable(adding.state);
  return (
    <Page title={t('system_paldrix')}>
      <LongSection
        items={scenes ?? []} keyOf={({ sceneId }) => String(sceneId)}
        head={gateway
          ? <ListRow isPanel title={t('gateway')} value={t(gateway.isLine ? 'line' : 'offline')} onLongPress={() => page.askToDelete()} />
          : <ListRow isPanel title={t('add_gateway')} icon={<Icon name="CG_ADD_ICON" size={22} />} onPress={() => void page.add()} />}
        empty={scenes ? <EmptyState /> : <WaitingRows />}
        renderRow={scene => <ListRow title={sceneName(scene)} value={String(scene.sceneId)} />}
      />
      {step === 'found' && <FoundDevices scan={adding.scan} onClose={() => adding.close()} onConfirm={() => adding.confirm()} />}
      {isDeleting && (
        <Dialog message={`${t('edit_sensor_tips1')}？`} isWarning onClose={() => page.setState({ isDeleting: false })} onConfirm={() => page.delete()} />
      )}
    </Page>
  );
}

export default screen(PaldrixSystemDetails, PaldrixSystemDetailsView);
