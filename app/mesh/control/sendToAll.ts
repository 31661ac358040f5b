import { AppGlobals } from '../../core/AppGlobals';
import { pause } from '../../core/pause';
import type { ReplySource } from '../../core/types/vendor';
import { vendorOpcode } from '../frames/operations';
import type { Setting } from '../frames/setting';
import { isSent, QxBleApi, type BridgeEventName, type BridgeEvents } from '../QxBleApi';
import { senderAddress } from './sender';

/** A unit of a device, as every list names it. */
interface Addressed {
  controlId: string;
  index: number;
}

/** Hands every answer on, with its sender's address text and the unit where it names one. Returns what ends that. */
type Listen = (take: (btAddr: string, isAccepted: boolean, unitIndex?: number) => void) => () => void;

type Answer = ReplySource & { status: number; unitIndex?: number };
type AnswerName = { [Name in BridgeEventName]: BridgeEvents[Name] extends Answer ? Name : never }[BridgeEventName];

/** The devices' own acknowledgements; where several commands go out, each has its own. Other states than 0 answer somebody else's question. */
export const answers = (...names: AnswerName[]): Listen => take => {
  const heard = new Set<string>();
  const endings = names.map(name => QxBleApi.on(name, (answer: Answer) => {
    if (answer.status !== 0) return;
    const btAddr = senderAddress(answer);
    const key = (of: AnswerName) => `${of} ${btAddr} ${answer.unitIndex}`;
    heard.add(key(name));
    if (names.every(other => heard.has(key(other)))) take(btAddr, true, answer.unitIndex);
  }));
  return () => endings.forEach(end => end());
};

type TellingName = { [Name in BridgeEventName]: BridgeEvents[Name] extends ReplySource ? Name : never }[BridgeEventName];

/** For devices that answer with more than a state. `read` answers undefined for what is about something else. */
export const answersAs = <Name extends TellingName>(name: Name, read: (answer: BridgeEvents[Name]) => boolean | undefined): Listen => take =>
  QxBleApi.on(name, answer => {
    const isAccepted = read(answer);
    if (isAccepted !== undefined) take(senderAddress(answer), isAccepted);
  });

/** The devices' own verdicts on a setting. */
export const verdicts = <Written extends object>(setting: Setting<object, Written>, written: Written): Listen =>
  answersAs('onVendorDataReceived', ({ opcode, data }) => ((opcode & 0xffff) === vendorOpcode(setting.operation) ? setting.verdict(data, written) : undefined));

export interface Sending<Unit> {
  send(unit: Unit): void;
  listen: Listen;
  /** Each unit's own answer, also one that comes late. */
  onAnswer?(unit: Unit, isAccepted: boolean): void;
  /** The next unit has to wait for the answer of the one before. */
  isOneByOne?: boolean;
  /** How often a silent unit is sent to. */
  times?: number;
  pauseMs?: number;
  /** How long nothing may be heard before the silent ones are sent to again. */
  waitMs?: number;
  /** How long the very first answer may take, where that is longer. */
  firstMs?: number;
  /** Asked before each command: `() => this.isMounted` for what ends with its screen. */
  goesOn?(): boolean;
}

/**
 * Sends to many units and again to the silent ones. It always ends, with the units that have not accepted.
 * Once the person has left the home nothing more is sent, and all count as failed: no record of theirs may be written.
 */
export async function sendToAll<Unit extends Addressed>(units: readonly Unit[], {
  send, listen, onAnswer, isOneByOne = false, times = 3, pauseMs = 0, waitMs = 3000, firstMs = 0, goesOn = () => true,
}: Sending<Unit>): Promise<Unit[]> {
  const home = AppGlobals.UUID;
  const isAtHome = () => AppGlobals.UUID === home;
  const isWanted = () => isAtHome() && goesOn();
  const asked = new Set<Unit>();
  const answered = new Map<Unit, boolean>();
  let heard = () => {};
  const note = (unit: Unit, isAccepted: boolean) => {
    answered.set(unit, isAccepted);
    onAnswer?.(unit, isAccepted);
    heard();
  };
  const stop = listen((btAddr, isAccepted, unitIndex) => {
    const unit = units.find(one => asked.has(one) && !answered.has(one) && one.controlId === btAddr && (unitIndex ?? one.index) === one.index);
    if (unit && isAtHome()) note(unit, isAccepted);
  });

  for (const batch of isOneByOne ? units.map(unit => [unit]) : [units]) {
    const isWaiting = () => batch.some(unit => !answered.has(unit));
    for (let time = 0; time < times && isWaiting() && isWanted(); time++) {
      for (const unit of batch) {
        if (answered.has(unit) || !isWanted()) continue;
        asked.add(unit);
        if (!isSent(() => send(unit))) note(unit, false);
        if (pauseMs) await pause(pauseMs);
      }
      await new Promise<void>(resolve => {
        let timer: ReturnType<typeof setTimeout>;
        const latest = Date.now() + firstMs;
        const lapse = () => (!answered.size && Date.now() < latest && isWanted() ? heard() : resolve());
        heard = () => {
          clearTimeout(timer);
          if (isWaiting()) timer = setTimeout(lapse, waitMs);
          else resolve();
        };
        heard();
      });
    }
  }
  stop();
  return units.filter(unit => !isAtHome() || !answered.get(unit));
}
