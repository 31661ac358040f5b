import type { DeviceLike } from '../../components/deviceIcons';
import type { IconName } from '../../components/Icon';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { observable } from '../../core/observable';
import type { Screen } from '../../core/Screen';
import { sendToAll, type Sending } from '../../mesh/control/sendToAll';

export interface RunUnit extends DeviceLike {
  controlId: string;
  index: number;
  name: string;
  /** Replaces the device's icon. */
  picture?: IconName;
}

interface Progress<Unit> {
  /** The units that have been sent to; those missing are still waiting. */
  results: ReadonlyMap<Unit, 'running' | 'done' | 'failed'>;
  /** Nothing more is sent; the last answers are awaited. */
  isStopping: boolean;
  isOver: boolean;
}

export interface RunWork<Unit> extends Omit<Sending<Unit>, 'goesOn'> {
  /** For the records of units that have accepted since the last "Retry". Also called after the user has left; an open page waits. */
  accepted?(units: Unit[]): void | Promise<void>;
  /** All units have accepted, or the user gives up on the others. */
  done(): void;
}

/** Sends something to many devices, shows the progress, and retries those that failed. */
export class Run<Unit extends RunUnit> {
  readonly progress = observable<Progress<Unit>>({ results: new Map(), isStopping: false, isOver: false });
  /** The result has been closed. */
  isClosed = false;

  constructor(private readonly page: Pick<Screen<object>, 'isMounted'>, readonly units: readonly Unit[], private readonly work: RunWork<Unit>) {}

  private show(change: Partial<Progress<Unit>>): void {
    this.progress.set({ ...this.progress.get(), ...change });
  }

  private note(units: readonly Unit[], result: 'running' | 'done' | 'failed'): void {
    this.show({ results: new Map([...this.progress.get().results, ...units.map(unit => [unit, result] as const)]) });
  }

  /** Starts the run, or retries the units that have not accepted. */
  async start(): Promise<void> {
    const { page, work } = this;
    const { results } = this.progress.get();
    const open = this.units.filter(unit => results.get(unit) !== 'done');
    this.show({ results: new Map([...results].filter(([, result]) => result === 'done')), isStopping: false, isOver: false });
    const failed = await sendToAll(open, {
      ...work,
      send: unit => {
        if (!this.progress.get().results.has(unit)) this.note([unit], 'running');
        work.send(unit);
      },
      onAnswer: (unit, isAccepted) => {
        this.note([unit], isAccepted ? 'done' : 'failed');
        work.onAnswer?.(unit, isAccepted);
      },
      goesOn: () => page.isMounted && !this.progress.get().isStopping,
    });
    const accepted = open.filter(unit => !failed.includes(unit));
    this.stop();
    try {
      if (accepted.length) await work.accepted?.(accepted);
    } finally {
      this.note(failed.filter(unit => this.progress.get().results.has(unit)), 'failed');
      this.show({ isOver: true });
    }
    if (!failed.length) this.succeed();
  }

  /** Accepts the answer of a device that has already counted as failed. Returns whether there was one; the caller updates its records. */
  acceptLate(btAddr: string): boolean {
    const { results, isOver } = this.progress.get();
    const late = this.units.filter(unit => unit.controlId === btAddr && results.get(unit) === 'failed');
    if (!isOver || !late.length) return false;
    this.note(late, 'done');
    if (this.units.every(unit => this.progress.get().results.get(unit) === 'done')) this.succeed();
    return true;
  }

  private succeed(): void {
    if (!this.page.isMounted) return;
    toastShort(MessageCatalog.t('toast28'));
    this.close();
  }

  /** Devices whose turn has not come stay as they are. */
  stop(): void {
    this.show({ isStopping: true });
  }

  close(): void {
    this.isClosed = true;
    this.work.done();
  }
}
