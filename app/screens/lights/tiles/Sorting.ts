import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { saveOrder } from '../../../home/data/displayOrder';
import { HttpUtil } from '../../../home/HttpUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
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

/** The order of a page's tiles under the person's fingers. */
export class Sorting {
  private isSaving = false;

  constructor(private readonly page: TilePage) {}

  start(): void {
    this.page.closeDialog();
    this.page.setState({ sorted: this.page.state.tiles.filter(isSortable) });
  }

  stop(): void {
    if (this.page.state.sorted) this.page.setState({ sorted: undefined });
  }

  /** The back key: the old order stays. */
  cancel(): boolean {
    if (!this.page.state.sorted) return false;
    this.stop();
    this.page.room.reload();
    return true;
  }

  /** The device was deleted meanwhile. */
  leave(address: string): void {
    const { sorted } = this.page.state;
    if (sorted?.some(({ controlId }) => controlId === address)) this.page.setState({ sorted: sorted.filter(({ controlId }) => controlId !== address) });
  }

  move(from: number, to: number): void {
    const sorted = [...(this.page.state.sorted ?? [])];
    sorted.splice(to, 0, ...sorted.splice(from, 1));
    this.page.setState({ sorted });
  }

  /** "Done". When the server refuses, the person reads why and goes on sorting. */
  async save(): Promise<void> {
    const { sorted } = this.page.state;
    if (!sorted || this.isSaving) return;
    this.isSaving = true;
    const error = await this.write(sorted);
    this.isSaving = false;
    if (error) return toastShort(error);
    this.stop();
    toastShort(MessageCatalog.t('toast28'));
    this.page.room.reload();
  }

  private async write(sorted: LightTile[]): Promise<string | undefined> {
    if (isDemo()) return void Page2Demo.saveSort(sorted);
    if (!(await HttpUtil.getNetInfo())) return MessageCatalog.t('check_net');
    return saveOrder(sorted);
  }
}
