import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { SlideRow } from '../../../components/SlideRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { copyWithMessage } from '../../copyWithMessage';
import { ResetQuestion } from '../ResetQuestion';
import { MeshScan, STRONGEST, WEAKEST } from './MeshScan';

function View({ screen: page, state: { nodes, rssi, isRefreshing, btAddr: asked } }: ViewProps<MeshScan>) {
  const { t } = MessageCatalog;
  const close = () => page.setState({ btAddr: undefined });
  return (
    <Page title={t('mesh_scan')}>
      <LongSection
        items={nodes} keyOf={({ btAddr }) => btAddr} refreshing={isRefreshing} onRefresh={() => page.refresh()}
        head={<Section><SlideRow name="RSSI" value={rssi} min={WEAKEST} max={STRONGEST} isMirrored of="distance" onRelease={to => page.limit(to)} /></Section>}
        renderRow={({ btAddr, name, homeid, meshNum, rssi }) => (
          <ListRow
            title={name || t('unknown_device')} subtitle={`${btAddr}    id:${homeid}     num:${meshNum}    rssi:${rssi}`}
            mark={<Icon name="ICO_CLONE" size={18} />} onPress={() => void copyWithMessage(btAddr)} onLongPress={() => page.setState({ btAddr })}
          />
        )}
      />
      {asked && <ResetQuestion btAddr={asked} onClose={close} onConfirm={() => page.reset(asked)} />}
    </Page>
  );
}

export default screen(MeshScan, View);
