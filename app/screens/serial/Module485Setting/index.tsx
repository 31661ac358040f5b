import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { unitsNow } from '../../../mesh/devices/units';

interface Params {
  btAddr: string;
  name: string;
  appId: number;
  pid: number;
  cid: number;
  version: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    Module485Setting: Params;
  }
}

/** What can be set up on a module that links the mesh to a wired line. */
export class Module485Setting extends Screen<{ name: string }, Params> {
  state = { name: this.params.name };

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
  }

  private mayConfigure(): boolean {
    return MeshUtil.requireReachable(this.params.btAddr) && MeshUtil.authorityAdminOrUser();
  }

  openParameters(): void {
    const { btAddr } = this.params;
    if (this.mayConfigure()) this.navigation.navigate('Module485Parameter', { btAddr, name: this.state.name, callback: name => this.setState({ name }) });
  }

  openEvents(): void {
    const { btAddr, pid, cid } = this.params;
    if (this.mayConfigure()) this.navigation.navigate('Module485Events', { btAddr, pid, cid });
  }

  openMore(): void {
    const { btAddr, appId, pid, cid, version } = this.params;
    this.navigation.navigate('SwitchAndSensorMoreSetting', {
      btAddr, appId, pid, cid, version, isLine: !!unitsNow().unit(btAddr, 0), isOta: false, tag: 'Module485Setting', apperanceType: AppGlobals.MODULE485,
    });
  }
}

function Module485SettingView({ screen: page, state: { name } }: ViewProps<Module485Setting>) {
  const { t } = MessageCatalog;
  return (
    <Page title={name} scrolls>
      <Section>
        <ListRow title={t('parameter_configuration')} onPress={() => page.openParameters()} />
        <ListRow title={t('event_configuration')} onPress={() => page.openEvents()} />
        <ListRow title={t('more_setting')} onPress={() => page.openMore()} />
      </Section>
    </Page>
  );
}

export default screen(Module485Setting, Module485SettingView);
