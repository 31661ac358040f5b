import { FactRow } from '../../../components/FactRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { withProgress } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import type { HomeCustomer } from '../../../core/types/cloud';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { LoadFailed } from '../../LoadFailed';

interface Params {
  homeUid: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ServiceInfo: Params;
  }
}

interface State {
  /** Undefined until loaded from the server. */
  customer?: HomeCustomer;
  /** Why loading failed. */
  error?: string;
}

const rows = [
  ['company_name', 'company'], ['company_location', 'addr'], ['company_phone', 'phone'], ['company_email', 'email'], ['company_hotline', 'contact'],
] as const;

/** The company that looks after a home, and its contact details. */
export class ServiceInfo extends Screen<State, Params> {
  state: State = {};

  protected override mounted(): void {
    QxBleApi.stopScanNet(1);
    void this.load();
  }

  async load(): Promise<void> {
    const { error, ...customer } = await withProgress(HomeMeshService.getHomeCustomer(this.params.homeUid));
    this.setState(error ? { error } : { customer, error: undefined });
  }
}

function ServiceInfoView({ screen: page, state: { customer, error } }: ViewProps<ServiceInfo>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('service_info')} scrolls>
      {error && !customer ? (
        <LoadFailed reason={error} onRetry={() => void page.load()} />
      ) : (
        <Section>
          {rows.map(([name, field]) => <FactRow key={field} name={t(name)} value={customer && (customer[field] ?? t('no_have'))} />)}
        </Section>
      )}
    </Page>
  );
}

export default screen(ServiceInfo, ServiceInfoView);
