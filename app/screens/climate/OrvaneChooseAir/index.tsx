import { climateGateway } from '../../../commands/climateGateway';
import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, Screen, type ViewProps } from '../../../core/Screen';
import type { AirUnit } from '../../../core/types/air';
import { indoorUnitName } from '../../../home/climate/associatedUnits';
import { LoadFailed } from '../../LoadFailed';

type Row = Pick<AirUnit, 'id' | 'name'> & Partial<Pick<AirUnit, 'type' | 'airIndex'>>;

const isBehindPanel = ({ type }: Row): boolean => type === 'HVAC';

interface Params {
  /** What a panel on the mesh can drive. Without it, the units of the home gateway's first air system are offered. */
  airData?: readonly (Row & Pick<AirUnit, 'visible'>)[];
  /** The units chosen so far. If `airData` is given, they are entries of it. */
  data: readonly Row[];
  /** Called after each choice, so that it is kept however the page closes. */
  callback: (chosen: readonly Row[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    OrvaneChooseAir: Params;
  }
}

interface State {
  /** Undefined until they are known. */
  rows?: readonly Row[];
  chosen: readonly Row[];
  hasLoadFailed: boolean;
}

/** The air units that a panel on the wall drives. */
export class OrvaneChooseAir extends Screen<State, Params> {
  state: State = { rows: this.params.airData?.filter(({ visible }) => visible), chosen: this.params.data, hasLoadFailed: false };

  protected override mounted(): void {
    if (!this.params.airData) void this.load();
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const [units, names] = await Promise.all([climateGateway.units(), climateGateway.names.read()]);
    if (!units) return this.setState({ hasLoadFailed: true });
    // A unit that was renamed still reports its first name.
    const nameOf = (id: string | number) => names?.find(unit => unit.id === Number(id))?.name;
    const { data } = this.params;
    const others = units.filter(({ id, type }) => type !== 'ovd8' && !data.some(chosen => Number(chosen.id) === id));
    // Chosen units stay in the list even if the gateway doesn't report them now.
    const rows: Row[] = [...data, ...others.map(({ id, name }) => ({ id, name: nameOf(id) || name || String(id) }))];
    this.setState({ rows: rows.sort((one, other) => Number(one.id) - Number(other.id)) });
  }

  /** Allows one indoor unit of another panel, or any number of units behind the home gateway. */
  choose(row: Row): void {
    const { rows = [], chosen } = this.state;
    const kept = isBehindPanel(row) ? [] : chosen.filter(other => other !== row && !isBehindPanel(other));
    const now = rows.filter(other => kept.includes(other) || (other === row && !chosen.includes(row)));
    this.setState({ chosen: now });
    this.params.callback(now);
  }
}

function OrvaneChooseAirView({ screen: page, state: { rows, chosen, hasLoadFailed } }: ViewProps<OrvaneChooseAir>) {
  const { t } = MessageCatalog;
  const close = () => page.navigation.goBack();
  return (
    <Page title={t('iracc')} foot={!!rows?.length && <Button title={t('add_home_txt1')} onPress={close} />}>
      {rows ? (
        <LongSection
          items={rows}
          keyOf={row => String(rows.indexOf(row))}
          nameOf={indoorUnitName}
          empty={<EmptyState />}
          renderRow={row => <ListRow title={indoorUnitName(row)} checked={chosen.includes(row)} onPress={() => page.choose(row)} />}
        />
      ) : hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} /> : <WaitingRows />}
    </Page>
  );
}

export default screen(OrvaneChooseAir, OrvaneChooseAirView);
