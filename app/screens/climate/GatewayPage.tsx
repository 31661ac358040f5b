import { useState, type ComponentProps, type ReactNode } from 'react';
import { Button } from '../../components/Button';
import { Dialog } from '../../components/Dialog';
import { FieldRow } from '../../components/FieldRow';
import { ListRow, RowLine } from '../../components/ListRow';
import { theme } from '../../components/look';
import { Page } from '../../components/Page';
import { Section } from '../../components/Section';
import { Text } from '../../components/Text';
import { Inert } from '../../core/Inert';
import { MessageCatalog } from '../../core/MessageCatalog';
import { MeshUtil } from '../../home/MeshUtil';

interface GatewayPageProps {
  page: {
    state: { isBusy: boolean };
    done(): Promise<void>;
    delete?(): Promise<void>;
  };
  /** The entry that is already stored and can be deleted. */
  item?: { name: string };
  title?: string;
  children: ReactNode;
}

/** Settings page for something behind the home gateway: an air gateway, its address, a panel, a music system. */
export function GatewayPage({ page, item, title = MessageCatalog.t('gateway_setting'), children }: GatewayPageProps) {
  const { isBusy } = page.state;
  return (
    <Page title={title} scrolls foot={<Button title={MessageCatalog.t('add_home_txt1')} isBusy={isBusy} onPress={() => void page.done()} />}>
      <Inert when={isBusy}>
        {children}
        {item && <DeleteRow name={item.name} onDelete={() => void page.delete?.()} />}
      </Inert>
    </Page>
  );
}

/** Deletes after a confirmation. */
export function DeleteRow({ name, onDelete }: { name: string; onDelete: () => void }) {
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

/** A text field on these pages. Users who may not save it are told before they type. */
export const GatewayField = ({ onChangeText, ...field }: ComponentProps<typeof FieldRow>) => (
  <FieldRow {...field} onChangeText={typed => MeshUtil.authorityAdminOrUser() && onChangeText(typed)} />
);

/** Address at which the home gateway finds the air gateway. */
export function AddressRows({ ip, port, onChange }: { ip: string; port: string; onChange: (change: { ip?: string; port?: string }) => void }) {
  const { t } = MessageCatalog;
  return (
    <>
      <GatewayField name={t('ip_address')} placeholder={t('gateway_tips1')} value={ip} onChangeText={ip => onChange({ ip: ip.trim() })} />
      <RowLine />
      <GatewayField name={t('port')} placeholder={t('please_input_port')} value={port} keyboardType="number-pad" onChangeText={port => onChange({ port: port.trim() })} />
    </>
  );
}

/** Whether the home gateway reaches the air gateway. Undefined until it has reported that. */
export function ConnectionRow({ isOnline }: { isOnline?: boolean }) {
  const { t } = MessageCatalog;
  return isOnline !== false
    ? <ListRow title={t('connect_status')} value={isOnline ? t('line') : '–'} />
    : <ListRow title={t('connect_status')} right={<Text style={{ color: theme().text.warn }}>{t('offline')}</Text>} />;
}
