import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { musicSystems } from '../../../commands/musicSystems';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, Screen, type ViewProps } from '../../../core/Screen';
import type { MusicSystem as System } from '../../../core/types/gateway';
import { LoadFailed } from '../../LoadFailed';

declare module '../../../core/routes' {
  interface RouteParams {
    MusicSystem: { systemType: string };
  }
}

interface State {
  /** Undefined until the gateway has reported them. */
  systems?: readonly System[];
  hasLoadFailed: boolean;
}

/** The background-music systems behind the home gateway. */
export class MusicSystem extends Screen<State> {
  state: State = { hasLoadFailed: false };

  /** Reloads each time, as systems are changed on the page above. */
  protected override focused(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const systems = await musicSystems.read();
    this.setState(systems ? { systems } : { hasLoadFailed: true });
  }

  open(item?: System): void {
    this.navigation.navigate('MusicSystemSetting', { item });
  }
}

function MusicSystemView({ screen: page, state: { systems, hasLoadFailed } }: ViewProps<MusicSystem>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('brisell_for_music')} scrolls>
      {systems ? (
        <>
          <Section>{systems.map(system => <ListRow key={system.uuid} title={system.name} onPress={() => page.open(system)} />)}</Section>
          <ListRow isPanel title={t('brisell_for_music_tips1')} icon={<Icon name="CG_ADD_ICON" size={22} />} onPress={() => page.open()} />
        </>
      ) : hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} /> : <WaitingRows />}
    </Page>
  );
}

export default screen(MusicSystem, MusicSystemView);
