import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { UnitView } from '../../../core/types/mesh';
import { recordGroups, recordLights } from '../../../home/data/rhythmRecords';
import { MeshUtil } from '../../../home/MeshUtil';
import { answers } from '../../../mesh/control/sendToAll';
import type { DayNode } from '../../../mesh/day/nodes';
import { changeDemoHome } from '../../choice/demoHome';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { withoutMembers, groupChoices, ungroupedChoices, type Choice } from '../../choice/rooms';
import type { RoomOrGroup } from '../../choice/targets';

type SunTime = 'sunRiseTime1' | 'sunSetTime1' | 'sunRiseTime2' | 'sunSetTime2' | 'sunRiseTime3' | 'sunSetTime3';

interface RhythmSyncDevicesParams extends Record<SunTime, number> {
  /** The rhythm is switched on. */
  isCircle: boolean;
  data: readonly DayNode[];
  /** The same points as devices take them. */
  astroList: string[];
}

declare module '../../../core/routes' {
  interface RouteParams {
    RhythmSyncDevices: RhythmSyncDevicesParams;
  }
}

/** Gives a light's daylight rhythm to others. */
export class RhythmSyncDevices extends DeviceChoice<RhythmSyncDevicesParams> {
  override readonly title = 'rhythm_model_sync';
  override readonly failure = 'sync_fail';

  protected override choices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice[] {
    const lamps = units.filter(unit => unit.isCtl);
    return [...groupChoices(lamps, groups).map(withoutMembers), ...ungroupedChoices(lamps, groups)];
  }

  protected override confirmed(): void {
    const { isCircle, data } = this.params;
    if (!isDemo()) return this.sendAll();
    changeDemoHome(this.chosen, { rhythmData: [...data], isRhythmOpen: isCircle });
    toastShort(MessageCatalog.t('toast28'));
    this.finish();
  }

  private sendAll(): void {
    const { isCircle, data, astroList, sunRiseTime1, sunSetTime1, sunRiseTime2, sunSetTime2, sunRiseTime3, sunSetTime3 } = this.params;
    const rhythm = [Number(isCircle), sunRiseTime1, sunSetTime1, sunRiseTime2, sunSetTime2, sunRiseTime3, sunSetTime3] as const;
    const { targets } = this;
    for (const { controlId } of targets.filter(target => target.isGroup)) {
      MeshUtil.rhythmGroupSet(controlId, ...rhythm);
      if (isCircle) MeshUtil.astroRegGroupSet(controlId, astroList);
    }
    const groups = this.chosen.filter(target => target.isGroup);
    const groupIds = groups.filter(group => group.controlId >= AppGlobals.GROUP_START_ID || targets.includes(group)).map(({ controlId }) => controlId);
    const given = { isOn: isCircle, nodes: data };
    if (groupIds.length) recordGroups(given, groupIds);

    this.startRun(targets.filter(target => !target.isGroup), {
      send({ controlId, index }) {
        MeshUtil.rhythmSet(controlId, index, ...rhythm);
        if (isCircle) MeshUtil.astroRegSet(controlId, index, astroList);
      },
      listen: isCircle ? answers('onDynamicStatus', 'onAstroRegStatus') : answers('onDynamicStatus'),
      accepted: units => recordLights(given, units.map(({ controlId, index }) => ({ bdAddr: controlId, unit: index }))),
      done: () => this.finish(),
    });
  }

  /** Also closes the editor that the rhythm came from. */
  finish(): void {
    this.navigation.pop(2);
  }
}
