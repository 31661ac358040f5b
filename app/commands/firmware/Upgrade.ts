import { QxBleApi } from '../../mesh/QxBleApi';

/** The building blocks of every upgrade over the direct link: write, wait, send block after block, give up. */

interface Characteristic {
  service: string;
  uuid: string;
}

export interface LinkEvent {
  /** False: the phone wrote it, and the link has accepted it. */
  isFromDevice: boolean;
  uuid: string;
  data: readonly number[];
}

type Read<Found> = (event: LinkEvent) => Found | undefined;

interface Wait {
  ms: number;
  isEndedBy(event: LinkEvent): boolean;
}

/** A running protocol. It stops at each wait, and continues at the expected event or after the timeout. */
export type Steps<Result = void> = Generator<Wait, Result, void>;

const NO_ANSWER = 252;
/** Devices need that long between two steps. */
const STEP_MS = 200;
const ANSWER_MS = 10_000;
/** Missing blocks are sent again after this time, or as soon as the link accepts more. */
const RETRY_MS = 3000;

export class Refusal extends Error {
  constructor(readonly status: number) {
    super(`firmware refused with ${status}`);
  }
}

export function throwUnlessOk(status: number): void {
  if (status !== 0) throw new Refusal(status);
}

/** 0 if the link has accepted the packet. */
export const write = ({ service, uuid }: Characteristic, packet: readonly number[], isConfirmed = false): number =>
  QxBleApi.sendPacket(packet, 0, isConfirmed, service, uuid);

export const isSame = (uuid: string, { uuid: other }: Characteristic): boolean => uuid.toUpperCase() === other.toUpperCase();

/** Waits for an event. Undefined after the timeout. */
function* hear<Found>(ms: number, read: Read<Found>): Steps<Found | undefined> {
  let found: Found | undefined;
  yield { ms, isEndedBy: event => (found = read(event)) !== undefined };
  return found;
}

export const pause = (ms = STEP_MS): Steps<undefined> => hear(ms, () => undefined);

/** The status with which the device answers a command. */
export function* ask(to: Characteristic, packet: readonly number[], statusOf: Read<number>): Steps<number> {
  yield* pause();
  throwUnlessOk(write(to, packet));
  return (yield* hear(ANSWER_MS, statusOf)) ?? NO_ANSWER;
}

interface Blocks {
  size: number;
  from?: number;
  /** Number of blocks that may be on their way at the same time. */
  ahead?: number;
  /** Writes the block at this offset, and returns its length. */
  send(offset: number): number;
  isTaken(event: LinkEvent): boolean;
  /** Offset from which the device requests the blocks again. */
  missing?: Read<number>;
  waitMs?: number;
  report(percent: number): void;
}

const TAKEN = -1;

export function* sendBlocks({ size, from = 0, ahead = 1, send, isTaken, missing = () => undefined, waitMs = ANSWER_MS, report }: Blocks): Steps {
  yield* pause();
  let offset = from;
  let isAgain = false;
  const sendNext = () => {
    if (offset < size) offset += send(offset);
  };
  for (let i = 0; i < ahead; i++) sendNext();
  for (;;) {
    const heard: number | undefined = yield* hear(isAgain ? RETRY_MS : waitMs, event => missing(event) ?? (isTaken(event) ? TAKEN : undefined));
    if (heard === undefined && !isAgain) throw new Refusal(NO_ANSWER);
    isAgain = heard !== undefined && heard !== TAKEN;
    if (isAgain) {
      offset = heard!;
      continue;
    }
    report(Math.floor((100 * offset) / size));
    if (offset < size) {
      sendNext();
      continue;
    }
    // If the last blocks were lost, the device notices it only now.
    const late = yield* hear(STEP_MS, missing);
    if (late === undefined) return;
    isAgain = true;
    offset = late;
  }
}

/** Runs one protocol. It ends with 0 or the reason of a failure. */
export class Upgrade {
  private wait?: Wait;
  private timer?: ReturnType<typeof setTimeout>;
  private isOver = false;

  constructor(private readonly steps: Steps, private readonly ended: (status: number) => void) {}

  /** The first call starts the upgrade. */
  resume(): void {
    clearTimeout(this.timer);
    this.wait = undefined;
    try {
      const { done, value } = this.steps.next();
      if (this.isOver) return;
      if (done) return this.end(0);
      this.wait = value;
      this.timer = setTimeout(() => this.resume(), value.ms);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      this.end(error.status);
    }
  }

  hear(event: LinkEvent): void {
    if (this.wait?.isEndedBy(event)) this.resume();
  }

  private end(status: number): void {
    if (this.isOver) return;
    this.quit();
    this.ended(status);
  }

  /** Stops sending and reporting. */
  quit(): void {
    this.isOver = true;
    this.wait = undefined;
    clearTimeout(this.timer);
  }
}
