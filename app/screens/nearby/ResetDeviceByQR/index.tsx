import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ResetQuestion } from '../ResetQuestion';
import { ScannerPage } from '../ScannerPage';
import { ResetDeviceByQR } from './ResetDeviceByQR';

function View({ screen: page, state: { btAddr } }: ViewProps<ResetDeviceByQR>) {
  return (
    <ScannerPage title={MessageCatalog.t('reset_device')} code={page.code}>
      {btAddr && <ResetQuestion btAddr={btAddr} onClose={() => page.navigation.goBack()} onConfirm={() => page.reset(btAddr)} />}
    </ScannerPage>
  );
}

export default screen(ResetDeviceByQR, View);
