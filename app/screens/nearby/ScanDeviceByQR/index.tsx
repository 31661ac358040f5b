import { Dialog } from '../../../components/Dialog';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ScannerPage } from '../ScannerPage';
import { ScanDeviceByQR } from './ScanDeviceByQR';

function View({ screen: page, state: { isAsking, refusal } }: ViewProps<ScanDeviceByQR>) {
  const { t } = MessageCatalog;
  const leave = () => page.navigation.goBack();
  return (
    <ScannerPage title={t('scan_it')} code={page.code}>
      {isAsking && (
        <Dialog message={t('scan_code_txt1')} buttons={[{ name: t('modal_txt15'), onPress: () => page.goOn() }, { name: t('modal_txt14'), onPress: leave, kind: 'main' }]} />
      )}
      {refusal && <Dialog message={t(refusal)} onClose={leave} buttons={[{ name: t('close'), onPress: leave, kind: 'main' }]} />}
    </ScannerPage>
  );
}

export default screen(ScanDeviceByQR, View);
