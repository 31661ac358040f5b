import { useState, type ReactNode } from 'react';
import { Button } from '../../components/Button';
import { Dialog } from '../../components/Dialog';
import { FieldRow } from '../../components/FieldRow';
import { ListRow, RowLine } from '../../components/ListRow';
import { theme } from '../../components/look';
import { Page } from '../../components/Page';
import { Section } from '../../components/Section';
import { Text } from '../../components/Text';
import { MessageCatalog } from '../../core/MessageCatalog';
import { MeshUtil } from '../../home/MeshUtil';

interface GatewayPageProps {
  title?: string;
  onBack: () => void;
  onDone: () => void;
  /** What was asked for is still under way. */
  isBusy?: boolean;
  /** Only for what is stored already. Follows the person's "Confirm". */
  onDelete?: () => void;
  /** Its name, over the question whether to delete it. */
  name?: string;
  children: ReactNode;
}

/** The settings of an air gateway, of its address or of a panel behind it. */
export function GatewayPage({ title = MessageCatalog.t('gateway_setting'), onBack, onDone, isBusy, onDelete, name, children }: GatewayPageProps) {
  return (
    <Page title={title} onBack={onBack} scrolls foot={<Button title={MessageCatalog.t('add_home_txt1')} isBusy={isBusy} onPress={onDone} />}>
      {children}
      {onDelete && <DeleteGateway name={name} onDelete={onDelete} />}
    </Page>
  );
}

function DeleteGateway({ name, onDelete }: { name?: string; onDelete: () => void }) {
  const { t } = MessageCatalog;
  const [isAsking, setIsAsking] = useState(false);
  const close = () => setIsAsking(false);
  const confirm = () => {
    close();
    onDelete();
  };
  return (
    <>
      <Section><ListRow title={t('delete')} isWarning onPress={() => MeshUtil.authorityAdminOrUser() && setIsAsking(true)} /></Section>
      {isAsking && <Dialog title={name} message={t('modal_txt1')} isWarning onClose={close} onConfirm={confirm} />}
    </>
  );
}

/** Where the home gateway finds the air gateway. */
export function AddressRows({ ip, port, onChange }: { ip: string; port: string; onChange: (change: { ip?: string; port?: string }) => void }) {
  const { t } = MessageCatalog;
  return (
    <>
      <FieldRow name={t('ip_address')} placeholder={t('gateway_tips1')} value={ip} onChangeText={ip => onChange({ ip })} />
      <RowLine />
      <FieldRow name={t('port')} placeholder={t('please_input_port')} value={port} keyboardType="number-pad" onChangeText={port => onChange({ port })} />
    </>
  );
}

/** Whether the home gateway reaches the air gateway. Undefined until it has told. */
export function ConnectionRow({ isOnline }: { isOnline?: boolean }) {
  const { t } = MessageCatalog;
  return isOnline !== false
    ? <ListRow title={t('connect_status')} value={isOnline ? t('line') : '–'} />
    : <ListRow title={t('connect_status')} right={<Text style={{ color: theme().text.warn }}>{t('offline')}</Text>} />;
}
