import { AppGlobals } from '../../../core/AppGlobals';
import { toastLong, toastShort } from '../../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { DeviceFunctionTable } from '../../../mesh/devices/DeviceFunctionTable';
import { ChoicePage } from '../../choice/ChoicePage';
import { groupChoices, ungroupedChoices, nearFirst, type Choice } from '../../choice/rooms';
import { startWith, TargetChoice } from '../../choice/TargetChoice';
import { faultOfRhythmDemo, keyOf, limitOfOlder, unreachedUnits, type RoomOrGroup, type Target } from '../../choice/targets';

const {
  BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_HUE_TOGGLE, BTN_FUNC_RHYTHM_DEMO, BTN_FUNC_RHYTHM_MODE, BTN_FUNC_CURTAIN_ANGLE, BTN_FUNC_CUSTOM,
} = AppGlobals;
const { isLumenoMusicControler, isDreamCurtain, isRollerShutterWithAngleCurtain } = DeviceFunctionByPidCidUtil;

type Product = Pick<Target, 'isGroup' | 'pid' | 'cid'>;

const playsMusic = ({ isGroup, pid, cid }: Product) => !isGroup && isLumenoMusicControler(pid, cid);
const hasAngle = ({ isGroup, pid, cid }: Product) => !isGroup && (isDreamCurtain(pid, cid) || isRollerShutterWithAngleCurtain(pid, cid));

function isDrivenBy(func: number, unit: UnitView): boolean {
  switch (func) {
    case BTN_FUNC_HUE_TOGGLE: return unit.isHsl;
    case BTN_FUNC_RHYTHM_DEMO:
    case BTN_FUNC_RHYTHM_MODE: return unit.isCtl;
    case BTN_FUNC_ON:
    case BTN_FUNC_OFF:
    case BTN_FUNC_ONOFF_TOGGLE: return true;
    default: return !playsMusic(unit);
  }
}

/** Why a key can't control these targets together. */
export function limitFault(func: number, targets: readonly Product[], isNew: boolean): MessageKey | undefined {
  if (targets.some(playsMusic)) return targets.length > 1 ? 'music_controller_tips1' : undefined;
  if (func === BTN_FUNC_CUSTOM) return !isNew ? 'switch_need_update' : targets.length > 8 ? 'choose_device_over_tips2' : undefined;
  if (!isNew) return limitOfOlder(targets);
  return targets.length > 16 ? 'choose_device_over_tips1' : undefined;
}

/** What a key controls: lamps or curtains. */
export class SwitchChooseDevice extends TargetChoice<ParamsOf<'SwitchChooseDevice'>> {
  override readonly kinds = [this.params.apperanceType];
  private readonly stored = this.params.chooseData.filter(target => 'controlId' in target);
  override state = startWith(this.stored);

  protected override choices(reached: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice[] {
    const units = [...reached, ...unreachedUnits()].filter(unit => isDrivenBy(this.params.buttonFun, unit));
    return [...groupChoices(units, groups), ...ungroupedChoices(units, groups)];
  }

  protected override arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    return nearFirst(rooms, this.params.roomId);
  }

  protected override fault(target: Target & Partial<UnitView>): MessageKey | undefined {
    const { buttonFun, isNew } = this.params;
    if (buttonFun === BTN_FUNC_CURTAIN_ANGLE && !hasAngle(target)) return 'angle_control_tips1';
    const isOld = isNew && target.deviceFunction?.includes(DeviceFunctionTable.ONE_CMD_MULTI_DEVICES) === false;
    return isOld ? 'switch_need_update' : buttonFun === BTN_FUNC_RHYTHM_DEMO ? faultOfRhythmDemo(target) : undefined;
  }

  confirm(): void {
    const { targets, params: { buttonFun, isNew, apperanceType, roomId, hasValues, callback } } = this;
    const fault = limitFault(buttonFun, targets, isNew);
    if (fault) return (fault === 'music_controller_tips1' ? toastLong : toastShort)(MessageCatalog.t(fault));
    if (buttonFun === BTN_FUNC_CUSTOM && !hasValues) {
      const devices = targets.map(({ controlId, index, isGroup, apperanceType: kind }) => (
        this.stored.find(one => keyOf(one) === keyOf({ controlId, index })) ?? { controlId, index, isGroup, apperanceType: kind }
      ));
      return this.navigation.navigate('SwitchChooseDetails', { devices, apperanceType, roomId, callback });
    }
    callback(targets, apperanceType);
    this.navigation.goBack();
  }
}

export default screen(SwitchChooseDevice, ChoicePage);
