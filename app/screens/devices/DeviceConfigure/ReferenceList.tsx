import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { refuse } from '../../../core/guards';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen, type ViewProps } from '../../../core/Screen';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { loadHome } from '../../../home/data/loadHome';
import { ServerUtil } from '../../../home/data/ServerUtil';
import type { HomeRecords, Referred } from './references';

interface Row {
  isReachable: boolean;
}

/** Lists what refers to a unit or a group. Each entry opens its editor. */
export abstract class ReferenceList<Reference extends Row> extends Screen<{ references?: readonly Reference[] }, Referred> {
  state: { references?: readonly Reference[] } = {};
  abstract readonly title: MessageKey;

  /** Undefined when they cannot be read. */
  protected abstract read(): Promise<readonly Reference[] | undefined>;
  abstract nameOf(reference: Reference): string;
  protected abstract open(reference: Reference): void;

  protected override mounted(): void {
    // When the phone comes back to the home, the first list may be empty, and all devices would count as offline.
    this.on('devices_change', change => change === 1 && AppGlobals.ALL_DEVICES_UNITS.length && this.show());
  }

  /** Also reloads the list after an editor has closed. */
  protected override focused(): void {
    this.show();
  }

  private show(): void {
    void this.read().then(references => this.setState({ references: references ?? this.state.references ?? [] }));
  }

  choose(reference: Reference): void {
    if (reference.isReachable) this.open(reference);
    else refuse('toast21');
  }
}

export async function homeRecords(): Promise<HomeRecords | undefined> {
  if (!cachedCloudUnits()) await ServerUtil.loadHomeUnits();
  const units = cachedCloudUnits();
  const groups = (readHome('homeGroup') ?? (await loadHome('homeGroup')))?.groups;
  return units && groups && { units, groups };
}

export function ReferenceListView<Reference extends Row>({ screen: page, state: { references } }: ViewProps<ReferenceList<Reference>>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t(page.title)}>
      {!references ? <WaitingRows /> : (
        <LongSection
          // Several commands of one button may reach the same device.
          items={references.map((reference, index) => ({ reference, place: index }))}
          keyOf={({ place }) => String(place)}
          nameOf={({ reference }) => page.nameOf(reference)}
          empty={<EmptyState />}
          renderRow={({ reference }) => <ListRow title={page.nameOf(reference)} isOffline={!reference.isReachable} onPress={() => page.choose(reference)} />}
        />
      )}
    </Page>
  );
}
