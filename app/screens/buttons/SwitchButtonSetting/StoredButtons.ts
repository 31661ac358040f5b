import type { Screen } from '../../../core/Screen';
import { isDemo } from '../../../core/conditions';
import type { ButtonSetting, ReplySource } from '../../../core/types/vendor';
import { demoButton } from '../../../home/configuration/demoButtons';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { Panel } from './stored';

const isSet = (configuration: number | undefined): boolean => configuration !== undefined && configuration !== -1 && configuration !== 255;

/** A sleeping panel hears only what comes while somebody touches it. */
const AGAIN_ASLEEP_MS = 1000;
const AGAIN_MS = 5000;

/** What a panel tells of its buttons. It has one of two forms for it, or both. */
export class StoredButtons {
  private records?: readonly ButtonSetting[];
  /** One byte for each button that is stored in the newer form. */
  private table?: number[];
  private told?: ButtonSetting;
  private button = 0;
  /** Somebody else has set one since. */
  private isOutdated = false;
  /** The panel has taken from here what the open button does. */
  private isWritten = false;

  constructor(private readonly page: Pick<Screen<object>, 'on' | 'after' | 'cancel'>, private readonly panel: Panel, private readonly changed: () => void) {}

  get isAsleep(): boolean {
    return DeviceFunctionByPidCidUtil.isPowerSwitch(this.panel.pid, this.panel.cid);
  }

  get hasAnswered(): boolean {
    return isDemo() || !!(this.table ?? this.records);
  }

  /** The panel takes the newer form. */
  get isNew(): boolean {
    return isDemo() || !!this.table;
  }

  /** What it has stored for the open button, if anything. Undefined until it has told so. */
  get answer(): { stored?: ButtonSetting } | undefined {
    if (isDemo()) return { stored: demoButton(this.panel.btAddr, this.button) };
    if (this.told) return { stored: this.told };
    if (!this.hasAnswered || this.isOutdated || isSet(this.table?.[this.button])) return undefined;
    return { stored: this.records?.find(({ btn }) => btn === this.button) };
  }

  get isKnown(): boolean {
    return this.isWritten || !!this.answer;
  }

  listen(): void {
    const isOwn = (reply: ReplySource) => MeshUtil.senderAddress(reply) === this.panel.btAddr;
    this.page.on('get_button_settings', reply => isOwn(reply) && this.hear(() => (this.records = reply.buttonSettings), true));
    this.page.on('get_button_config', reply => isOwn(reply) && this.hear(() => (this.table = [...reply.config]), true));
    this.page.on('get_button_setting', reply => {
      const { button } = this;
      // What no page can show comes as an empty list.
      const told = reply.buttonSetting.length ? reply.buttonSetting.find(({ btn }) => btn === button) : { key: button, btn: button, func: 0, scene: -1, per: 0 };
      if (told && isOwn(reply)) this.hear(() => (this.told = told));
    });
  }

  private hear(take: () => void, isOfAll = false): void {
    take();
    if (isOfAll) this.isOutdated = false;
    this.ask();
    this.changed();
  }

  /** Counted from 0. */
  open(button: number): void {
    this.button = button;
    this.isWritten = false;
    this.told = undefined;
    this.ask();
  }

  /** What was told stays until the panel tells it anew. */
  askAnew(): void {
    this.isOutdated = true;
    this.isWritten = false;
    this.told = undefined;
    this.ask();
  }

  /** Until the panel has told what the button does. */
  ask(): void {
    this.page.cancel('asking');
    if (this.answer) return;
    const { btAddr, pid } = this.panel;
    if (this.hasAnswered && !this.isOutdated) MeshUtil.getSwitchButtonSetting(btAddr, pid, this.button);
    else MeshUtil.getButtonSetting(btAddr);
    this.page.after('asking', this.isAsleep ? AGAIN_ASLEEP_MS : AGAIN_MS, () => this.ask());
  }

  /** The panel has taken another function for the button. */
  written(button: number): void {
    if (this.table) this.table[button] = 0;
    if (button !== this.button) return;
    this.isWritten = true;
    this.told = undefined;
  }
}
