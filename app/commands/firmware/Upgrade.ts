import { QxBleApi } from '../../mesh/QxBleApi';

/** What the skeleton of every upgrade over the direct link consists of: write, wait, block after block, give up. */

interface Characteristic {
  service: string;
  uuid: string;
}

export interface LinkEvent {
  /** False: the phone wrote it, and the link has taken it. */
  isFromDevice: boolean;
  uuid: string;
  data: readonly number[];
}

type Read<Found> = (event: LinkEvent) => Found | undefined;

interface Wait {
  ms: number;
  isEndedBy(event: LinkEvent): boolean;
}

/** A protocol as it runs: it stops at each wait, and goes on at the event that it waits for or when the time is over. */
export type Steps<Result = void> = Generator<Wait, Result, void>;

const NO_ANSWER = 252;
/** Devices need that long between two steps. */
const STEP_MS = 200;
const ANSWER_MS = 10_000;
/** A device that lacks a block has its blocks again after this time, or when the link takes more. */
const AGAIN_MS = 3000;

export class Refusal extends Error {
  constructor(readonly status: number) {
    super(`firmware refused with ${status}`);
  }
}

export function demand(status: number): void {
  if (status !== 0) throw new Refusal(status);
}

/** 0 when the link has taken it. */
export const write = ({ service, uuid }: Characteristic, packet: readonly number[], isConfirmed = false): number =>
  QxBleApi.sendPacket(packet, 0, isConfirmed, service, uuid);

export const isSame = (uuid: string, { uuid: other }: Characteristic): boolean => uuid.toUpperCase() === other.toUpperCase();

/** Undefined after so long without it. */
function* hear<Found>(ms: number, read: Read<Found>): Steps<Found | undefined> {
  let found: Found | undefined;
  yield { ms, isEndedBy: event => (found = read(event)) !== undefined };
  return found;
}

export const pause = (ms = STEP_MS): Steps<undefined> => hear(ms, () => undefined);

/** The status with which the device answers a command. */
export function* ask(to: Characteristic, packet: readonly number[], statusOf: Read<number>): Steps<number> {
  yield* pause();
  demand(write(to, packet));
  return (yield* hear(ANSWER_MS, statusOf)) ?? NO_ANSWER;
}

interface Blocks {
  size: number;
  from?: number;
  /** So many are on their way at the same time. */
  ahead?: number;
  /** Writes the block that begins there, and answers its length. */
  send(offset: number): number;
  isTaken(event: LinkEvent): boolean;
  /** From where the device wants them again. */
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
    const heard: number | undefined = yield* hear(isAgain ? AGAIN_MS : waitMs, event => missing(event) ?? (isTaken(event) ? TAKEN : undefined));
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
    // That the last ones were lost a device finds only now.
    const late = yield* hear(STEP_MS, missing);
    if (late === undefined) return;
    isAgain = true;
    offset = late;
  }
}

/** Runs one protocol to its end, which is 0 or the reason of a failure. */
export class Upgrade {
  private wait?: Wait;
  private timer?: ReturnType<typeof setTimeout>;
  private isOver = false;

  constructor(private readonly steps: Steps, private readonly ended: (status: number) => void) {}

  /** To be called first once it is to begin. */
  goOn(): void {
    clearTimeout(this.timer);
    this.wait = undefined;
    try {
      const { done, value } = this.steps.next();
      if (this.isOver) return;
      if (done) return this.end(0);
      this.wait = value;
      this.timer = setTimeout(() => this.goOn(), value.ms);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      this.end(error.status);
    }
  }

  hear(event: LinkEvent): void {
    if (this.wait?.isEndedBy(event)) this.goOn();
  }

  private end(status: number): void {
    if (this.isOver) return;
    this.quit();
    this.ended(status);
  }

  /** Nothing more is sent or told. */
  quit(): void {
    this.isOver = true;
    this.wait = undefined;
    clearTimeout(this.timer);
  }
}
