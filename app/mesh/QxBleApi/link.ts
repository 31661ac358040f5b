import { settings } from '../../core/settings';
import { BridgeMemory } from './memory';
import { MeshState } from './meshState';
import type { MakeBridge } from './types';

const RETRY_MS = 1000;

/** Bridge to a phone of the simulated installation; calls and events travel as JSON over a WebSocket. */
export const linkedBridge = (url: string): MakeBridge => deliver => {
  const memory = new BridgeMemory({
    hasHomekit: settings.platform === 'ios' && settings.hasHomekit,
    hasNfc: settings.platform === 'android' && settings.hasNfc,
  });
  /** Calls made before the first connection, sent as soon as it opens. Later calls are lost while disconnected, as frames would be. */
  let early: string[] | undefined = [];
  let socket: WebSocket | undefined;

  function open(): void {
    const opened = new WebSocket(url);
    opened.onopen = () => {
      socket = opened;
      if (early) for (const message of early) opened.send(message);
      else deliver('onServiceConnected');
      early = undefined;
    };
    opened.onmessage = ({ data }) => {
      const { event, payload } = JSON.parse(String(data)) as { event: string; payload?: unknown };
      memory.hear(event, payload);
      deliver(event, payload);
    };
    opened.onclose = () => {
      if (socket === opened) deliver('onMeshStatus', MeshState.LOST);
      socket = undefined;
      setTimeout(open, RETRY_MS);
    };
  }
  open();

  return {
    call(name, values) {
      const message = JSON.stringify({ call: name, values });
      if (socket) socket.send(message);
      else early?.push(message);
      return memory.answer(name, values, socket !== undefined);
    },
  };
};
