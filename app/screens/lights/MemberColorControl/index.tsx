import { screen, Screen } from '../../../core/Screen';
import { Lamp } from '../colour/Lamp';
import { LampMode } from '../colour/LampMode';
import { LampPage } from '../colour/LampPage';

interface Params {
  controlId: string;
  /** Which unit of the device. */
  item: { index: number };
  name: string;
  isHsl: boolean;
  isCtl: boolean;
  /** The page has closed. */
  callback: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    MemberColorControl: Params;
  }
}

/** One member of a group. */
export class MemberColorControl extends Screen<object, Params> {
  state = {};
  readonly lamp = new Lamp(this, { isGroup: false, controlId: this.params.controlId, index: this.params.item.index });
  readonly mode = new LampMode(this, this.lamp);

  protected override mounted(): void {
    const { isHsl, isCtl } = this.params;
    this.lamp.open({ isHsl, isCtl });
    this.mode.open();
  }

  protected override unmounted(): void {
    this.params.callback();
  }
}

export default screen(MemberColorControl, ({ screen: page }) => <LampPage page={page} />);
