import { deviceIcon } from '../../../components/deviceIcons';
import { traitsOf } from '../../../core/deviceKinds';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { log } from '../../../core/log';
import type { ParamsOf } from '../../../core/routes';
import type { AirUnitView, ListedUnit } from '../../../core/types/mesh';
import { recordMove } from '../../../home/configuration/changeAreas';
import { AreaUtil } from '../../../mesh/transport/AreaUtil';
import { DeviceChoice } from '../../choice/DeviceChoice';
import type { Choice, ChoiceRoom } from '../../choice/rooms';
import { isAirUnit, keyOf, type Target } from '../../choice/targets';

/** Moves more devices into the area that one was moved to: lamps, and everything else in their rooms. */
export class MoveDevices extends DeviceChoice<Extract<ParamsOf<'SyncDevices'>, { router: 'ChangeArea' }>, AirUnitView> {
  private devices: readonly ListedUnit[] = [];

  protected override mounted(): void {
    super.mounted();
    // The last device may answer after its timeout.
    this.on('change_mesh_info', ({ addr, status }) => status === 0 && this.state.run?.acceptLate(addr) && this.record(addr));
  }

  protected override get list() {
    return 'devices' as const;
  }

  protected override take(listed: readonly ListedUnit[]): void {
    this.devices = listed;
  }

  protected override choices(): Choice<Target | AirUnitView>[] {
    // A device moves with all its units.
    const others = new Map(this.devices.filter(({ controlId }) => controlId !== this.params.controlId).map(unit => [unit.controlId, unit]));
    return [...others.values()].map(unit => ({
      key: keyOf(unit), name: unit.name, icon: isAirUnit(unit) ? 'SHEBEI_ICON_KT' : deviceIcon(unit), kind: 'light', group: unit.group, target: unit,
    }));
  }

  /** Devices that stay behind need their gateway, so it isn't ticked with its room, only separately. */
  protected override keysUnder(room: ChoiceRoom<AirUnitView>): string[] {
    const gateways = this.devices.filter(({ apperanceType }) => traitsOf(apperanceType).isGateway).map(keyOf);
    return super.keysUnder(room).filter(key => !gateways.includes(key));
  }

  private record(btAddr: string): void {
    void recordMove(btAddr, this.params.meshId).then(refusal => refusal && toastShort(refusal));
  }

  protected override confirmed(): void {
    const { meshId, pwd } = this.params;
    // The bridge prepares one move at a time. Devices whose turn has not come when the page closes stay.
    this.startRun(this.chosenUnits, {
      send: ({ controlId }) => AreaUtil.changeArea(controlId, meshId, pwd),
      listen: take => events.on('change_mesh_info', result => {
        log('SyncDeviceschange_mesh_info', result);
        take(result.addr, result.status === 0);
      }),
      onAnswer: ({ controlId }, isAccepted) => isAccepted && this.record(controlId),
      isOneByOne: true,
      times: 1,
      waitMs: 2000,
      done: () => this.navigation.goBack(),
    });
  }
}
