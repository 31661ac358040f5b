import { replaceBridge } from './index';
import type { BridgeCalls, BridgeEventName, BridgeEvents, CallName } from './types';

type RecordedCall = [name: CallName, ...values: unknown[]];

/** For tests: records the calls that pass the guard, returns preset answers and emits events on request. */
export class RecordingBridge {
  private readonly calls: RecordedCall[] = [];
  private readonly answers: { [Name in CallName]?: BridgeCalls[Name] } = {};
  private deliver: (event: string, payload?: unknown) => void = () => {};

  static install(): RecordingBridge {
    const recording = new RecordingBridge();
    replaceBridge(deliver => {
      recording.deliver = deliver;
      return {
        call(name, values) {
          recording.calls.push([name, ...values]);
          return (recording.answers[name] as ((...values: unknown[]) => unknown) | undefined)?.(...values);
        },
      };
    });
    return recording;
  }

  /** The calls since the last `sent()`, in order. */
  sent(): RecordedCall[] {
    return this.calls.splice(0);
  }

  answer<Name extends CallName>(name: Name, give: BridgeCalls[Name]): void {
    Object.assign(this.answers, { [name]: give });
  }

  report<Name extends BridgeEventName>(name: Name, payload: BridgeEvents[Name]): void {
    this.deliver(name, payload);
  }
}
