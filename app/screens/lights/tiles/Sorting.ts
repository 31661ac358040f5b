import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { saveOrder } from '../../../home/data/displayOrder';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { ListSorting } from '../../ListSorting';
import { Page2Demo } from '../demoHome';
import type { TilePage } from './TilePage';
import type { LightTile } from './types';
import { isLast } from './units';

/** Panels and sensors keep their place behind the lights; only lights, loads, curtains and groups are sorted. */
function isSortable(tile: LightTile): boolean {
  if (tile.isGroup) return true;
  const { pid, cid, appId, index, unitCount, apperanceType } = tile;
  const isPanelOfLoads = appId === AppGlobals.APP_ID_LUMENO_BUTTON_SETTING || DeviceFunctionByPidCidUtil.isSwitchWithLoad(pid, cid);
  if (isPanelOfLoads && index === unitCount) return false;
  return !isLast(apperanceType) && !DeviceFunctionByPidCidUtil.isPowerSwitch(pid, cid);
}

const write = async (sorted: LightTile[]): Promise<string | undefined> => (isDemo() ? void Page2Demo.saveSort(sorted) : saveOrder(sorted));

/** The order of a page's tiles. */
export class Sorting extends ListSorting<LightTile> {
  constructor(private readonly page: TilePage) {
    super(page, write);
  }

  override start(): void {
    this.page.closeDialog();
    super.start(this.page.state.tiles.filter(isSortable));
  }

  override cancel(): boolean {
    const isSorting = super.cancel();
    if (isSorting) this.page.room.reload();
    return isSorting;
  }

  /** Removes a device that was deleted while tiles are being sorted. */
  removeDeleted(address: string): void {
    const { sorted } = this.page.state;
    if (sorted?.some(({ controlId }) => controlId === address)) super.start(sorted.filter(({ controlId }) => controlId !== address));
  }

  override async save(): Promise<boolean> {
    const isSaved = await super.save();
    if (isSaved) this.page.room.reload();
    return isSaved;
  }
}
