import { AppGlobals } from '../../core/AppGlobals';
import { pause } from '../../core/pause';
import type { ReplySource } from '../../core/types/vendor';
import { vendorOpcode } from '../frames/operations';
import type { Setting } from '../frames/setting';
import { isSent, QxBleApi, type BridgeEventName, type BridgeEvents } from '../QxBleApi';
import { senderAddress } from './sender';

/** Fields that identify a unit in every list. */
interface Addressed {
  controlId: string;
  index: number;
}

/** Passes on each answer with the sender's address and, if reported, the unit. Returns a function that unsubscribes. */
type Listen = (take: (btAddr: string, isAccepted: boolean, unitIndex?: number) => void) => () => void;

type Answer = ReplySource & { status: number; unitIndex?: number };
type AnswerName = { [Name in BridgeEventName]: BridgeEvents[Name] extends Answer ? Name : never }[BridgeEventName];

/** The devices' acknowledgements. If several commands are sent, each needs its own. A status other than 0 answers some other request. */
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

/** For answers that carry more than a status. `read` returns undefined for unrelated ones. */
export const answersAs = <Name extends TellingName>(name: Name, read: (answer: BridgeEvents[Name]) => boolean | undefined): Listen => take =>
  QxBleApi.on(name, answer => {
    const isAccepted = read(answer);
    if (isAccepted !== undefined) take(senderAddress(answer), isAccepted);
  });

/** The devices' results for a written setting. */
export const verdicts = <Written extends object>(setting: Setting<object, Written>, written: Written): Listen =>
  answersAs('onVendorDataReceived', ({ opcode, data }) => ((opcode & 0xffff) === vendorOpcode(setting.operation) ? setting.verdict(data, written) : undefined));

export interface Sending<Unit> {
  send(unit: Unit): void;
  listen: Listen;
  /** Called for each unit's answer, even a late one. */
  onAnswer?(unit: Unit, isAccepted: boolean): void;
  /** Wait for each unit's answer before sending to the next. */
  isOneByOne?: boolean;
  /** Maximum number of attempts per unit. */
  times?: number;
  pauseMs?: number;
  /** Time without any answer before the silent units are retried. */
  waitMs?: number;
  /** Time per unit for the very first answer, if their sum is longer. */
  firstMs?: number;
  /** Checked before each command. Pass `() => this.isMounted` to stop when the screen closes. */
  goesOn?(): boolean;
}

/**
 * Sends to many units and retries those that don't answer. Always resolves, with the units that have not accepted.
 * If the user leaves the home, sending stops and all units count as failed, so that no record of theirs is written.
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
        const latest = Date.now() + firstMs * units.length;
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
