import { AirSystemConsts, hasManyIraccSystems } from '../../../cloud/AirSystemConsts';
import { climateGateway } from '../../../commands/climateGateway';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import type { AirGateway } from '../../../core/types/gateway';
import type { HomeAirSystem } from '../../../core/types/home';
import { loadHomeAirSystems } from '../../../home/data/ServerUtil/airSystems';
import { LoadFailed } from '../../LoadFailed';

interface Params {
  /** "air", "orvane" or "newAir". */
  systemType: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AirSystemSetting: Params;
  }
}

interface State {
  /** Undefined until the phone knows them. */
  gateways?: readonly HomeAirSystem[];
  hasLoadFailed: boolean;
  /** Gateways that the home gateway still has, but the server no longer has. */
  left?: readonly AirGateway[];
}

/** The home's air gateways of one kind. */
export class AirSystemSetting extends Screen<State, Params> {
  state: State = { gateways: this.own(readHome('homeAirSystem')?.airSystems), hasLoadFailed: false };

  protected override mounted(): void {
    this.on('update_gateway_info', () => void this.load());
    this.on('home_air_system', systems => this.setState({ gateways: this.own(systems) }));
    void this.load();
  }

  private own(systems: HomeAirSystem[] | undefined): HomeAirSystem[] | undefined {
    return systems?.filter(({ systemType }) => systemType === this.params.systemType);
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const { gateways } = await loadHomeAirSystems();
    this.setState(gateways ? { gateways: this.own(gateways) } : { hasLoadFailed: true });
    if (this.params.systemType !== AppGlobals.SYSTEM_AIR) return;
    const named = await climateGateway.gateways2.read();
    this.setState({ left: named?.filter(({ name }) => !this.isKnown(name)) });
  }

  private isKnown(name: string): boolean {
    return !!this.state.gateways?.some(known => known.name === name);
  }

  /** Includes gateways that were deleted on the server but not on the home gateway, so that they can be deleted again. */
  get gateways(): HomeAirSystem[] | undefined {
    const { gateways, left = [] } = this.state;
    return gateways && [...gateways, ...left.filter(({ name }) => !this.isKnown(name)).map(gateway => ({ ...gateway, uid: '', index: -1, type: AirSystemConsts.IRACC_SYSTEM2, systemType: AppGlobals.SYSTEM_AIR }))];
  }

  /** An older home gateway supports only one air gateway. */
  get canAdd(): boolean {
    return hasManyIraccSystems() || !this.state.gateways?.length;
  }

  open(item?: HomeAirSystem): void {
    const { systemType } = this.params;
    this.navigation.navigate(systemType === AppGlobals.SYSTEM_ORVANE ? 'OrvaneGateWaySetting' : 'AirGateWaySetting', { item, systemType });
  }
}

const titles: Readonly<Record<string, MessageKey | undefined>> = { newAir: 'new_air_system', orvane: 'orvane' };

function AirSystemSettingView({ screen: page, state: { hasLoadFailed } }: ViewProps<AirSystemSetting>) {
  const { t } = MessageCatalog;
  const { gateways } = page;
  return (
    <Page title={t(titles[page.params.systemType] ?? 'air_system')} scrolls>
      {gateways ? (
        <>
          <Section>{gateways.map(gateway => <ListRow key={gateway.uid || gateway.name} title={gateway.name} onPress={() => page.open(gateway)} />)}</Section>
          {page.canAdd && <ListRow isPanel title={t('add_gateway')} icon={<Icon name="CG_ADD_ICON" size={22} />} onPress={() => page.open()} />}
        </>
      ) : hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} /> : <WaitingRows />}
    </Page>
  );
}

export default screen(AirSystemSetting, AirSystemSettingView);
