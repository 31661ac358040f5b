import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { CodeGround } from '../CodeGround';
import { ResetQuestion } from '../ResetQuestion';
import { ResetDeviceByQR } from './ResetDeviceByQR';

function View({ screen: page, state: { btAddr } }: ViewProps<ResetDeviceByQR>) {
  return (
    <CodeGround title={MessageCatalog.t('reset_device')} code={page.code}>
      {btAddr && <ResetQuestion btAddr={btAddr} onClose={() => page.navigation.goBack()} onConfirm={() => page.reset(btAddr)} />}
    </CodeGround>
  );
}

export default screen(ResetDeviceByQR, View);
