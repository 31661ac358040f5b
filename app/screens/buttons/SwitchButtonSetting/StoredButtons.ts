import type { Screen } from '../../../core/Screen';
import { isDemo } from '../../../core/conditions';
import type { ButtonSetting, ReplySource } from '../../../core/types/vendor';
import { demoButton } from '../../../home/configuration/demoButtons';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { Panel } from './stored';

/** A sleeping panel only receives requests while someone touches it, so they are repeated more often. */
const AGAIN_ASLEEP_MS = 1000;
const RETRY_MS = 5000;

/** What a panel reports about all its buttons at once. Panels use one of two formats, or both. */
interface Overview {
  /** The older format: what each button does. */
  records?: readonly ButtonSetting[];
  /** The newer format: only which buttons are set. What each of them does must be requested separately. */
  configured?: Set<number>;
  /** False after another phone has changed a button. */
  isCurrent: boolean;
}

const configuredIn = (table: readonly number[]) => new Set(table.flatMap((entry, button) => (entry === -1 || entry === 255 ? [] : button)));

export class StoredButtons {
  private overview?: Overview;
  private button = 0;
  /** For the open button only: what the panel has reported, or `written` once it has accepted a change from this phone. */
  private detail?: { stored?: ButtonSetting } | 'written';

  constructor(private readonly page: Pick<Screen<object>, 'on' | 'after' | 'cancel'>, private readonly panel: Panel, private readonly changed: () => void) {}

  get isAsleep(): boolean {
    return DeviceFunctionByPidCidUtil.isPowerSwitch(this.panel.pid, this.panel.cid);
  }

  get hasAnswered(): boolean {
    return isDemo() || !!this.overview;
  }

  /** The panel accepts the newer format. */
  get isNew(): boolean {
    return isDemo() || !!this.overview?.configured;
  }

  /** What the panel has stored for the open button, if anything. Undefined until it has reported that. */
  get answer(): { stored?: ButtonSetting } | undefined {
    const { overview, button, detail } = this;
    if (isDemo()) return { stored: demoButton(this.panel.btAddr, button) };
    if (typeof detail === 'object') return detail;
    if (!overview?.isCurrent || overview.configured?.has(button)) return undefined;
    return { stored: overview.records?.find(({ btn }) => btn === button) };
  }

  get isKnown(): boolean {
    return !!(this.detail ?? this.answer);
  }

  listen(): void {
    const isOwn = (reply: ReplySource) => MeshUtil.senderAddress(reply) === this.panel.btAddr;
    this.page.on('get_button_settings', reply => isOwn(reply) && this.hear({ ...this.overview, records: reply.buttonSettings, isCurrent: true }));
    this.page.on('get_button_config', reply => isOwn(reply) && this.hear({ ...this.overview, configured: configuredIn(reply.config), isCurrent: true }));
    this.page.on('get_button_setting', reply => {
      const stored = reply.buttonSetting.find(({ btn }) => btn === this.button);
      // A function that no page can show arrives as an empty list.
      if (isOwn(reply) && (stored || !reply.buttonSetting.length)) this.hear(this.overview, { stored });
    });
  }

  private hear(overview: Overview | undefined, detail = this.detail): void {
    this.overview = overview;
    this.detail = detail;
    this.ask();
    this.changed();
  }

  /** Counted from 0. */
  open(button: number): void {
    this.button = button;
    this.detail = undefined;
    this.ask();
  }

  /** Requests the settings again. The old ones are kept until the panel has answered. */
  askAnew(): void {
    if (this.overview) this.overview.isCurrent = false;
    this.open(this.button);
  }

  /** Repeats the request until the panel has reported what the button does. */
  ask(): void {
    this.page.cancel('asking');
    if (this.answer) return;
    const { btAddr, pid } = this.panel;
    if (this.overview?.isCurrent) MeshUtil.getSwitchButtonSetting(btAddr, pid, this.button);
    else MeshUtil.getButtonSetting(btAddr);
    this.page.after('asking', this.isAsleep ? AGAIN_ASLEEP_MS : RETRY_MS, () => this.ask());
  }

  /** Called when the panel has accepted another function for the button. */
  written(button: number): void {
    this.overview?.configured?.add(button);
    if (button === this.button) this.detail = 'written';
  }
}
