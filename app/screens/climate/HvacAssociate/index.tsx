import { Button } from '../../../components/Button';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { Inert } from '../../../core/Inert';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, Screen, type ViewProps } from '../../../core/Screen';
import type { AirUnit } from '../../../core/types/air';
import { isSameAirUnit } from '../../../home/climate/airUnits';
import { type AssociatedUnit, type BindingStore, bindingStoreOf, bindingStores, indoorUnitName, readAssociatedUnits, saveAssociatedUnits } from '../../../home/climate/associatedUnits';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { LoadFailed } from '../../LoadFailed';

interface Params {
  btAddr: string;
  /** All units of the home that are known by now. */
  data?: () => readonly AirUnit[];
}

declare module '../../../core/routes' {
  interface RouteParams {
    HvacAssociate: Params;
  }
}

interface State {
  driven: readonly AssociatedUnit[];
  /** Stores that have reported their units. Nothing is written to the others. */
  stores: readonly BindingStore[];
  isReading: boolean;
  isSaving: boolean;
}

/** Bindings refer to units of IRACC systems by number, and an Orvane unit may have the same number. */
const canBeDriven = ({ type, pid, cid }: AirUnit): boolean => type === 'iracc' || (type === 'HVAC' && DeviceFunctionByPidCidUtil.isAirIracc(pid, cid));

/** The air units of other makers that an air panel drives. */
export class HvacAssociate extends Screen<State, Params> {
  state: State = { driven: [], stores: [], isReading: true, isSaving: false };
  private bound: readonly AssociatedUnit[] = [];

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
    void this.load();
  }

  /** Includes bound units that the list lacks just now, so that they can stay. */
  private get known(): readonly AssociatedUnit[] {
    const listed = (this.params.data?.() ?? []).filter(canBeDriven);
    return [...listed, ...this.bound.filter(unit => !listed.some(known => isSameAirUnit(known, unit)))];
  }

  get silent(): BindingStore[] {
    return bindingStores().filter(store => !this.state.stores.includes(store));
  }

  async load(): Promise<void> {
    this.setState({ isReading: true });
    const asked = this.silent;
    const answers = await Promise.all(asked.map(store => readAssociatedUnits(this.params.btAddr, store)));
    const { known } = this;
    const units = answers.flatMap(answer => answer ?? []).map(unit => known.find(listed => isSameAirUnit(listed, unit)) ?? unit);
    this.bound = [...this.bound, ...units];
    const { driven, stores } = this.state;
    this.setState({ driven: [...driven, ...units], stores: [...stores, ...asked.filter((_, index) => answers[index])], isReading: false });
  }

  choose(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const airData = this.known.filter(unit => this.state.stores.includes(bindingStoreOf(unit)));
    const data = airData.filter(unit => this.state.driven.some(driven => isSameAirUnit(driven, unit)));
    this.navigation.navigate('OrvaneChooseAir', {
      airData, data,
      callback: chosen => {
        // Units of stores that have answered since weren't offered, and stay.
        const others = this.state.driven.filter(unit => !airData.some(offered => isSameAirUnit(offered, unit)));
        this.setState({ driven: [...airData.filter(unit => chosen.includes(unit)), ...others] });
      },
    });
  }

  async done(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.setState({ isSaving: true });
    const isSaved = await saveAssociatedUnits(this.params.btAddr, this.state.driven, this.state.stores);
    if (!this.isMounted) return;
    this.setState({ isSaving: false });
    if (!isSaved) return void refuse('toast29');
    toastShort(MessageCatalog.t('toast28'));
    this.navigation.goBack();
  }
}

function HvacAssociateView({ screen: page, state: { driven, stores, isReading, isSaving } }: ViewProps<HvacAssociate>) {
  const { t } = MessageCatalog;
  const isKnown = !isReading && stores.length > 0;
  return (
    <Page
      title={t('associate_third_party_air_conditioner')} scrolls
      foot={isKnown && <Button title={t('add_home_txt1')} isBusy={isSaving} onPress={() => void page.done()} />}
    >
      {isReading && <WaitingRows />}
      {isKnown && (
        <Inert when={isSaving}>
          {driven.length > 0 && <Section>{driven.map((unit, index) => <ListRow key={index} title={indoorUnitName(unit)} />)}</Section>}
          <ListRow isPanel title={t('add_air_conditioner_unit')} icon={<Icon name="CG_ADD_ICON" size={22} />} onPress={() => page.choose()} />
        </Inert>
      )}
      {!isReading && page.silent.length > 0 && <LoadFailed onRetry={() => void page.load()} />}
    </Page>
  );
}

export default screen(HvacAssociate, HvacAssociateView);
