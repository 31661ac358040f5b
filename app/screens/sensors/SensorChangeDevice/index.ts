import { SensorModeConst } from '../../../commands/SensorModeConst';
import { AppGlobals } from '../../../core/AppGlobals';
import { refuse } from '../../../core/guards';
import type { MessageKey } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import type { SensorTarget } from '../../../core/types/vendor';
import { mayShareArea } from '../../../home/data/ServerUtil/meshes';
import { knownPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { isScene } from '../../../home/sensors/formerTargets';
import { DeviceFunctionTable } from '../../../mesh/devices/DeviceFunctionTable';
import { ChoicePage } from '../../choice/ChoicePage';
import { groupChoices, nearFirst, ungroupedChoices, type Choice, type Kind } from '../../choice/rooms';
import { sceneChoices } from '../../choice/scenes';
import { startWith, TargetChoice } from '../../choice/TargetChoice';
import { limitOfOlder, unreachedTargets, type RoomOrGroup } from '../../choice/targets';

interface SensorChangeDeviceParams {
  /** The sensor. */
  btAddr: string;
  /** The sensor's present targets. */
  chooseData: readonly SensorTarget[];
  /** One of `SensorModeConst`. The older sensors have none. */
  mode?: number;
  /** The sensor accepts several targets in one command. */
  isNew: boolean;
  /** The sensor's room, as its group for sensors. */
  roomId?: number;
  /** Gets the sensor's new targets. If each lamp has its own light, the user sets that first. */
  callback: (targets: readonly SensorTarget[]) => void;
  /** Takes lamps back to the page below, where their light is set. */
  takeLamps?: (targets: readonly SensorTarget[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SensorChangeDevice: SensorChangeDeviceParams;
  }
}

/** The reason why a sensor can't have all these targets. */
export function limitFault(targets: readonly SensorTarget[], isNew: boolean): MessageKey | undefined {
  if (!isNew) return limitOfOlder(targets);
  if (targets.filter(({ isGroup }) => !isGroup).length > 7) return 'choose_device_over_tips7';
  return targets.length > 8 ? 'choose_device_over_tips2' : undefined;
}

/** Modes that switch lamps off or keep a light level only accept lamps, and no scene. */
const kindsOf = (mode?: number): readonly Kind[] =>
  (mode === SensorModeConst.SENSOR_MODE_NO_ONE || mode === SensorModeConst.SENSOR_MODE_CONSTANT_ILLUMINATION ? ['light'] : ['light', 'scene']);

/** Chooses a sensor's targets: lamps, or one scene. */
export class SensorChangeDevice extends TargetChoice<SensorChangeDeviceParams, SensorTarget> {
  override readonly kinds = kindsOf(this.params.mode);
  override readonly action = AppGlobals.IS_THEME_IMAGE_LOCAL && this.params.mode === SensorModeConst.SENSOR_MODE_EXIT ? 'next_step' : 'modal_txt2';
  override state = { ...startWith(this.params.chooseData), tab: Number(this.kinds.includes('scene') && this.params.chooseData.some(isScene)) };
  /** Undefined while they cannot be read. */
  private scenes?: readonly PlainScene[];

  protected override choices(reached: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice<SensorTarget>[] {
    this.scenes = knownPlainScenes();
    const scenes = sceneChoices(this.scenes ?? [], ({ sceneId, name }): SensorTarget =>
      ({ controlId: sceneId, index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE, name }));
    const lamps = [...reached, ...unreachedTargets()].filter(({ isSensor, controlId }) => isSensor && mayShareArea(controlId, this.params.btAddr));
    return [...groupChoices(lamps, groups), ...ungroupedChoices(lamps, groups), ...scenes];
  }

  protected override arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    return nearFirst(rooms, this.params.roomId);
  }

  protected override fault(target: SensorTarget): MessageKey | undefined {
    if (isScene(target)) {
      const hasAir = this.scenes?.find(({ sceneId }) => sceneId === target.controlId)?.items?.some(({ airType }) => airType);
      return hasAir ? 'binding_current_scene_not_supported' : undefined;
    }
    const { deviceFunction } = target as Partial<UnitView>;
    return this.params.isNew && deviceFunction && !deviceFunction.includes(DeviceFunctionTable.ONE_CMD_MULTI_DEVICES) ? 'switch_need_update' : undefined;
  }

  /** A sensor recalls only one scene, so the others are unticked. */
  override tickItem(item: Choice<SensorTarget>): void {
    super.tickItem(item);
    if (item.kind !== 'scene' || !this.isTicked(item)) return;
    const scenes = this.state.rooms!.filter(({ kind }) => kind === 'scene').flatMap(({ items }) => items);
    this.untick(scenes.map(({ key }) => key).filter(key => key !== item.key));
  }

  confirm(): void {
    const { btAddr, mode, isNew, roomId, callback, takeLamps } = this.params;
    const isForScene = this.kinds[this.state.tab] === 'scene';
    const targets = this.targets.filter(target => isScene(target) === isForScene);
    // Without a list of scenes, the user can't have removed the present one.
    const fault = isForScene && !this.scenes ? 'toast10' : limitFault(targets, isNew);
    if (fault) return void refuse(fault);
    if (!isForScene && !takeLamps && mode === SensorModeConst.SENSOR_MODE_EXIT && targets.length) {
      return this.navigation.navigate('SensorDetails', { btAddr, devices: targets, roomId, tag: 'SensorChangeDevice', callback });
    }
    // A scene has no light to set.
    if (takeLamps && !isForScene) takeLamps(targets);
    else callback(targets);
    this.navigation.goBack();
  }
}

export default screen(SensorChangeDevice, ChoicePage);
