import { EmptyState } from '../../components/EmptyState';
import { ListRow } from '../../components/ListRow';
import { LongSection } from '../../components/LongSection';
import { Page } from '../../components/Page';
import { SearchField } from '../../components/SearchField';
import { WaitingRows } from '../../components/WaitingRows';
import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import { MessageCatalog } from '../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../core/Screen';
import type { UnitView } from '../../core/types/mesh';
import { loadHome } from '../../home/data/loadHome';
import { installedUnits, withRecords } from './installed';

declare module '../../core/routes' {
  interface RouteParams {
    LightingProducts: undefined;
  }
}

interface State {
  units?: readonly UnitView[];
  text: string;
}

/** Lists the lamps of the mesh, to open one of them. */
export class LightingProducts extends Screen<State> {
  state: State = { text: '' };
  /** The text of the last search. What is typed after it doesn't count yet. */
  private sought = '';

  protected override mounted(): void {
    // The page of a lamp compares its scenes with those of the home.
    if (!readHome('homeScene')) void loadHome('homeScene');
    // When the phone comes back to the home, the first list may be empty.
    this.on('devices_change', change => change === 1 && AppGlobals.ALL_DEVICES_UNITS.length && this.show());
    this.show();
  }

  search(): void {
    this.sought = this.state.text;
    this.show();
  }

  private show(): void {
    withRecords(() => this.setState({ units: installedUnits([AppGlobals.LIGHT_TYPE]).filter(({ name }) => name.includes(this.sought)) }));
  }

  open({ name, controlId: btAddr, version, index: unitIndex }: UnitView): void {
    this.navigation.navigate('LightingProductInfo', { name, btAddr, version, unitIndex });
  }
}

function LightingProductsView({ screen: page, state: { units, text } }: ViewProps<LightingProducts>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('lighting_products')}>
      <SearchField value={text} onChangeText={typed => page.setState({ text: typed })} onSearch={() => page.search()} />
      <LongSection
        items={units ?? []}
        keyOf={({ controlId, index }) => `${controlId} ${index}`}
        renderRow={unit => <ListRow title={unit.name} onPress={() => page.open(unit)} />}
        empty={units ? <EmptyState /> : <WaitingRows />}
      />
    </Page>
  );
}

export default screen(LightingProducts, LightingProductsView);
