import type { AirValue } from '../../commands/changePanelUnit';
import { MODE_OFF } from '../../commands/AirUtil';
import { sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import { createQueue } from '../../core/createQueue';
import type { RouteName } from '../../core/routes';
import { Screen } from '../../core/Screen';
import type { AirUnit } from '../../core/types/air';
import { isSameAirUnit } from '../../home/climate/airUnits';
import { changeAirUnit } from '../../home/climate/changeAirUnit';
import { onUnitDeleted } from './onUnitDeleted';

export interface AirPageParams {
  item: AirUnit;
  /** The opener. Changes are only sent to the unit if this is the list of air units. Editors of scenes and timers just get the values. */
  tag: RouteName;
}

const HEATING = 1;
const COOLING = 2;

function changed({ onOff: wasOn, mode, initMode }: AirUnit, name: AirValue, value: number): Partial<AirUnit> {
  if (name !== 'mode') return { [name]: value };
  const onOff = value !== MODE_OFF;
  return { mode: value, onOff, initMode: onOff ? value : wasOn ? mode : initMode };
}

/** Shows a new value at once, and the old one again if the unit doesn't accept it. */
export abstract class AirPage<Params extends AirPageParams> extends Screen<{ unit: AirUnit }, Params> {
  state = { unit: this.params.item };
  readonly isEditor = this.params.tag !== 'AirSystem';
  /** The last known state of the unit. */
  protected known = this.params.item;
  /** Values that were chosen here and are not answered yet. */
  private asked: { [Name in AirValue]?: number } = {};
  private readonly enqueue = createQueue();

  protected override mounted(): void {
    if (!this.isEditor) {
      this.on('air_change', units => {
        const reported = units.find(unit => isSameAirUnit(unit, this.known));
        if (reported) this.learn(reported);
      });
      onUnitDeleted(this, this.known, () => this.closeAsDeleted());
    }
  }

  protected learn(told: Partial<AirUnit>): void {
    this.known = { ...this.known, ...told };
    this.show();
  }

  private show(): void {
    this.setState({ unit: (Object.entries(this.asked) as [AirValue, number][]).reduce((unit, [name, value]) => ({ ...unit, ...changed(unit, name, value) }), this.known) });
  }

  get hasTemperature(): boolean {
    const { mode } = this.state.unit;
    return mode === HEATING || mode === COOLING;
  }

  /** Check this before a change. If the unit is offline, the user is told. */
  protected requireOnline(): boolean {
    return this.isEditor || this.state.unit.isLine || refuse('toast21');
  }

  async set(name: AirValue, value: number): Promise<void> {
    if (!this.requireOnline()) return;
    if (this.isEditor) return this.taken(name, value);
    this.asked[name] = value;
    this.show();
    const isSameMesh = sameMeshCheck();
    await this.enqueue(async () => {
      // A newer change has replaced this one while it was queued.
      if (this.asked[name] !== value || !isSameMesh()) return;
      const isTaken = await changeAirUnit(this.known, name, value);
      if (this.asked[name] === value) delete this.asked[name];
      if (isTaken) this.taken(name, value);
      else this.show();
    });
  }

  protected taken(name: AirValue, value: number): void {
    const taken = changed(this.known, name, value);
    this.learn(taken);
    if (!this.isEditor) events.emit('update_air_setting', { unit: this.known, taken });
  }
}
