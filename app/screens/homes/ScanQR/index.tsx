import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { ScanFrame } from '../../../components/ScanFrame';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen } from '../../../core/Screen';
import { CameraReasons } from '../../nearby/CameraReasons';
import { ScanQR } from './ScanQR';

function ScanQRView({ screen: page }: { screen: ScanQR }) {
  const { t } = MessageCatalog;
  const hasCamera = useObservable(page.camera.isGiven);
  return (
    <Page title={t('scan_it')} right={<NavButton name={t('album')} onPress={() => void page.openAlbum()} />} scrolls>
      <ScanFrame icon="ZHUTI_ICON_SCAN" onCode={hasCamera ? page.seen : undefined} reason={<CameraReasons />} />
    </Page>
  );
}

export default screen(ScanQR, ScanQRView);
