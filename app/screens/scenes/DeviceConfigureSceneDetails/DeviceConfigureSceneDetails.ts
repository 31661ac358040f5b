import { isDemo } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { refuse, requireMesh } from '../../../core/guards';
import type { SceneItem } from '../../../core/types/cloud';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { tellSensorSettings } from '../../../home/scenes/sensorsOfScene';
import { storeSetScene } from '../../../home/scenes/storeSetScene';
import type { Gesture } from '../../../mesh/BleUtil/gestures';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { keyOf, type Target } from '../../choice/targets';
import { SceneValues, type LightSet, type SceneTarget, type SceneValuesParams } from '../items/SceneValues';

interface DeviceConfigureSceneDetailsParams extends SceneValuesParams {
  items: readonly SceneItem[];
  /** The page that opened this one. `Scene` and `DeviceConfigureScene` close together with it, `RoomScene` stays open. */
  tag: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    DeviceConfigureSceneDetails: DeviceConfigureSceneDetailsParams;
  }
}

/** Level for switching on a lamp that was already off in the scene. */
const HALF = 50;

/** Edits what the members of a scene will show, while the devices themselves stay as they are. */
export class DeviceConfigureSceneDetails extends SceneValues<DeviceConfigureSceneDetailsParams> {
  protected override readonly route = 'DeviceConfigureSceneDetails';
  private isSaving = false;
  /** The last levels of items that were switched off here. */
  private readonly levels = new Map<string, number>();

  protected override follow(row: SceneTarget): SceneTarget {
    return row;
  }

  /** Existing rows keep their order. */
  protected override chosen(rows: readonly SceneTarget[]): void {
    const keys = new Set(rows.map(keyOf));
    super.chosen([...this.rows.filter(row => keys.has(keyOf(row))), ...rows]);
  }

  /** An item with a level is off at level 0, whatever its `onOff` says. */
  override toggle(target: Target): void {
    if (!requireMesh()) return;
    const { onOff: wasOn, isLevel, level } = target;
    if (wasOn) this.levels.set(keyOf(target), level);
    this.change(target, { onOff: !wasOn, ...(isLevel && { level: wasOn ? 0 : this.levels.get(keyOf(target)) || HALF }) });
  }

  override level(target: Target, level: number, type: Gesture): void {
    if (type === 1) this.change(target, { level, onOff: level > 0 });
  }

  override stop(): void {}

  protected override lightSet(target: Target, set: LightSet): void {
    const { level, hue, saturation, temperature, deltaUv } = set;
    this.setTiming(target, set);
    this.change(target, {
      level, onOff: level > 0, hue: Math.trunc(hue), temperature: Math.trunc(temperature), deltaUv: Math.trunc(deltaUv ?? 0),
      // 0 means that the saturation is unknown, but this one was chosen by the user.
      saturation: Math.max(Math.trunc(saturation), 1),
    });
  }

  async done(): Promise<void> {
    if (this.isSaving) return;
    if (isDemo()) return this.leave();
    if (!requireMesh() || !MeshUtil.authorityAdminOrUser()) return;
    // Devices that the mesh hasn't reported yet would miss their part, and nobody would notice.
    if (PingUtil.awaitsDevices()) return void refuse('ping_toast1');
    this.isSaving = true;
    const refusal = (await HttpUtil.hasNetwork()) && (await this.items.requireServer()) && (await this.removed()) ? await this.store() : false;
    this.isSaving = false;
    if (refusal) toastShort(refusal);
    else if (refusal === undefined && this.isMounted) this.leave();
  }

  private store(): Promise<string | undefined> {
    const { sceneId } = this.params;
    const rows = this.rowsToStore;
    const items = storeSetScene(sceneId, rows);
    void tellSensorSettings(sceneId, items);
    return this.items.save([...items, ...this.itemsBeside(rows)]);
  }

  private leave(): void {
    if (isDemo() || this.params.tag === 'RoomScene') this.navigation.goBack();
    else this.navigation.pop(2);
  }
}
