import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SceneService } from '../../cloud/services/SceneService';
import { askConstantIllumination } from '../../commands/SensorUtil/constantIllumination';
import { askLinks } from '../../commands/SensorUtil/linkReading';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import { MessageCatalog } from '../../core/MessageCatalog';
import { quietly } from '../../mesh/control/buttonWriting';
import { buttonSetting } from '../configuration/configurationButtons';
import { Steps } from '../data/Steps';
import { createPlainScene } from '../scenes/editPlainScene';
import { SceneItems } from '../scenes/SceneItems';
import { storeSetScene } from '../scenes/storeSetScene';
import { recordedIndex } from '../sensors/actionRecords';
import { goesByTheSun } from '../sensors/limits';
import { saveSensorSettings } from '../sensors/sensorSettings';
import { readSunTimes } from '../sensors/sunTimes';
import { awaitedScene, buttonCopies, sceneCopies, sensorCopy, type Copied, type SceneCloneRecord } from './copies';
import type { ChosenRow, Chosen } from './sourceRows';

/** Copies one scene, switch or sensor. `controlId` and `index` are those in the project, as several may have the same target. */
export interface CloneStep {
  controlId: string;
  index: number;
  name: string;
  apperanceType: DeviceKind | 'scene';
  pid?: number;
  cid?: number;
  /** For scenes only. */
  icon?: number;
  /** Always resolves, and can be repeated. False after an error, which the user is shown. */
  copy(): Promise<boolean>;
}

/** Copies what a room of a project does to chosen devices of this home: first the scenes, then the keys and sensors that recall them. */
export class RoomCloning {
  private readonly steps = new Steps();
  private scenes: SceneCloneRecord[] = [];

  /** `homeUid` is the project's. */
  constructor(private readonly homeUid: string, private readonly sourceRoomId: number, private readonly chosen: Chosen) {}

  /** The steps to run; undefined if the project's scenes can't be loaded, which the user is told. */
  async plan(): Promise<CloneStep[] | undefined> {
    const { steps, chosen: { lights, switches, sensors, roomId } } = this;
    const isRead = !lights.length || await steps.attempt(async () => {
      const { scenes } = await steps.needed(SceneService.getSceneListByParams({ groupId: this.sourceRoomId }, this.homeUid));
      this.scenes = sceneCopies(scenes, lights, roomId);
    });
    if (!isRead) return undefined;
    const device = (row: ChosenRow, copy: () => Promise<boolean>): CloneStep => ({
      controlId: row.controlId, index: row.unitIndex, name: row.cloneName, apperanceType: row.apperanceType, pid: row.clonePid, cid: row.cloneCid,
      copy: () => quietly(row.cloneControlId, async () => {
        let isWhole = false;
        await steps.attempt(async () => void (isWhole = await copy()));
        return isWhole;
      }),
    });
    return [
      ...this.scenes.map((scene): CloneStep => ({
        controlId: 'scene', index: scene.sceneId, name: scene.head.name, apperanceType: AppGlobals.SCENE_TYPE, icon: scene.head.icon,
        copy: () => steps.attempt(() => this.copyScene(scene)),
      })),
      ...switches.map(row => device(row, () => this.copySwitch(row))),
      ...sensors.map(row => device(row, () => this.copySensor(row))),
    ];
  }

  private get copied(): Copied {
    return { lights: this.chosen.lights, scenes: this.scenes };
  }

  /** Ids that the server has assigned, even if it then refused the rest of the scene. */
  private readonly created = new Map<SceneCloneRecord, number | undefined>();

  private async copyScene(scene: SceneCloneRecord): Promise<void> {
    const { sceneId, error } = await createPlainScene(scene.head, this.created.get(scene));
    this.created.set(scene, sceneId);
    scene.refusal = error;
    await this.steps.accepted(!error && sceneId !== undefined, error);
    scene.refusal = await new SceneItems(sceneId!, []).save(storeSetScene(sceneId!, scene.rows));
    await this.steps.accepted(!scene.refusal, scene.refusal);
    scene.cloneSceneId = sceneId;
  }

  /** Fails if the source has targets in the project but none was copied: the user has to choose those first. Groups are never copied. */
  private checkCopy(targets: readonly { destType: string }[], isCopied: boolean): Promise<void> {
    const isMissing = targets.some(({ destType }) => destType !== 'group');
    return this.steps.accepted(isCopied || !targets.length, isMissing ? MessageCatalog.t('toast24') : undefined);
  }

  private async copySwitch(row: ChosenRow): Promise<boolean> {
    const { steps, copied } = this;
    const { deviceButtons } = await steps.needed(DeviceButtonService.getDeviceButtonList(row.controlId, this.homeUid));
    const copies = buttonCopies(deviceButtons, copied, row);
    const dests = deviceButtons.flatMap(({ cmds }) => cmds.flatMap(command => command.dests));
    let isWhole = true;
    for (const { button, func, targets, para, sceneAuto } of copies) {
      const isTaken = steps.isSameMesh()
        && await buttonSetting(row.cloneControlId, row.clonePid, targets, button, func, para, '', true, sceneAuto, true, false);
      isWhole &&= !!isTaken;
      // The panel doesn't answer, so its other keys would time out as well.
      if (isTaken === undefined) break;
    }
    if (!isWhole) return false;
    const awaited = awaitedScene(copied, dests.map(({ sceneId }) => sceneId));
    await steps.accepted(!awaited, awaited?.refusal);
    await this.checkCopy(dests, copies.length > 0);
    return true;
  }

  private async copySensor(row: ChosenRow): Promise<boolean> {
    const { steps, copied } = this;
    const { cloneControlId: btAddr, cloneIndex, clonePid: pid, cloneCid: cid } = row;
    const unitIndex = cloneIndex - recordedIndex({ unitIndex: 0, pid, cid });
    const { sensors } = await steps.needed(DeviceSensorService.getDeviceSensorList(row.controlId, row.unitIndex, this.homeUid));
    const awaited = awaitedScene(copied, sensors.map(({ destScene }) => destScene));
    await steps.accepted(!awaited, awaited?.refusal);
    const copy = sensorCopy(sensors, copied);
    await this.checkCopy(sensors, !!copy);
    if (!copy) return true;
    const needsSun = goesByTheSun(copy.work.limit);
    const [links, constantIllumination = [], sunTimes] = await Promise.all([askLinks(btAddr, 0), askConstantIllumination(btAddr), needsSun ? readSunTimes() : undefined]);
    await steps.accepted(!!links);
    await steps.accepted(!needsSun || !!sunTimes, MessageCatalog.t('rhythm_toast1'));
    await steps.accepted(saveSensorSettings(
      { btAddr, unitIndex, pid, cid }, copy.mode, copy.work, { former: links!.controlData, constantIllumination, sunTimes },
    ));
    return true;
  }
}
