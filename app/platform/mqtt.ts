import type { MqttClient } from 'mqtt';
import { logError } from '../core/log';
import { transportFor } from './mqttTransport';

interface MqttHandlers {
  /** Called on every connect, also after a loss. The caller must renew its subscriptions. */
  connected(): void;
  /** The connection was lost, refused or could not be made. It is retried automatically. */
  lost(): void;
  message(topic: string, text: string): void;
}

export interface MqttConnection {
  readonly isConnected: boolean;
  subscribe(topic: string, qos: 0 | 1): void;
  unsubscribe(topic: string): void;
  /** True once the broker has the message. Without a connection it is dropped, never kept for later. */
  publish(topic: string, text: string): Promise<boolean>;
  /** Checks a connection that may have been lost while the app slept or the network changed. `publish` checks it as well. */
  checkConnection(): void;
  close(): void;
}

let library: Promise<typeof import('mqtt')> | undefined;

/** Loaded with a delay, as the library is large and the requests at the start of the app are more urgent. */
function getLibrary(): Promise<typeof import('mqtt')> {
  library ??= new Promise(resolve => setTimeout(resolve, mqtt.patienceMs)).then(() => import('mqtt')).catch(error => {
    library = undefined;
    throw error;
  });
  return library;
}

/** Connects with an empty client id. Nothing is resent, as no lamp or door may move minutes after the tap. */
function connect(address: string, username: string, handlers: MqttHandlers): MqttConnection {
  let client: MqttClient | undefined;
  let isClosed = false;
  let retry: ReturnType<typeof setTimeout>;
  /** Checks the connection, as the protocol itself takes a minute to notice a loss. Until then lamps would wrongly look reachable. */
  let watch: ReturnType<typeof setInterval> | undefined;
  const inFlight = new Set<number>();

  async function start() {
    const { connect: connectTo } = await getLibrary();
    if (isClosed) return;
    const { url, ...transport } = transportFor(address);
    client = connectTo(url, {
      ...transport,
      clientId: '',
      username,
      password: '',
      keepalive: 30,
      connectTimeout: 10_000,
      reconnectPeriod: mqtt.reconnectMs,
      reconnectOnConnackError: true,
      resubscribe: false,
      queueQoSZero: false,
      // Else the library first makes a buffer for each number up to 65,536, which holds up the start.
      writeCache: false,
    });
    client.on('connect', () => {
      clearInterval(watch);
      if (isClosed) return;
      watch = setInterval(() => ask(mqtt.slowMs), mqtt.watchMs);
      handlers.connected();
    });
    client.on('message', (topic, payload) => !isClosed && handlers.message(topic, payload.toString()));
    client.on('close', () => {
      clearInterval(watch);
      for (const id of inFlight) client!.removeOutgoingMessage(id);
      if (!isClosed) handlers.lost();
    });
    client.on('error', error => logError('mqtt', error.message));
  }

  /** Retries, as a browser may be offline when it has to fetch the library. */
  function open() {
    start().catch(error => {
      logError('mqtt', error);
      if (isClosed) return;
      handlers.lost();
      retry = setTimeout(open, mqtt.reconnectMs);
    });
  }
  open();

  let proof: ReturnType<typeof setTimeout> | undefined;

  /** Reconnects if nothing arrives in time, as a connection that was lost unnoticed would look alive for a minute. */
  function expectAnswer(asked: MqttClient, withinMs: number) {
    if (proof) return;
    proof = setTimeout(() => {
      proof = undefined;
      if (isClosed || !asked.connected) return;
      asked.once('close', () => !isClosed && asked.reconnect());
      asked.stream.destroy();
    }, withinMs);
    asked.once('packetreceive', () => {
      clearTimeout(proof);
      proof = undefined;
    });
  }

  function ask(withinMs: number) {
    if (!client?.connected) return;
    expectAnswer(client, withinMs);
    client.sendPing();
  }

  return {
    get isConnected() {
      return !isClosed && client?.connected === true;
    },
    subscribe(topic, qos) {
      if (client?.connected) client.subscribe(topic, { qos });
    },
    unsubscribe(topic) {
      if (client?.connected) client.unsubscribe(topic);
    },
    publish(topic, text) {
      if (isClosed || !client?.connected) return Promise.resolve(false);
      return new Promise(resolve => {
        let id = 0;
        client!.publish(topic, text, { qos: 1 }, error => {
          inFlight.delete(id);
          resolve(!error);
        });
        id = client!.getLastMessageId();
        inFlight.add(id);
        expectAnswer(client!, mqtt.slowMs);
      });
    },
    checkConnection() {
      // A check in progress may have a longer timeout.
      clearTimeout(proof);
      proof = undefined;
      ask(mqtt.checkMs);
    },
    close() {
      isClosed = true;
      clearTimeout(retry);
      clearTimeout(proof);
      clearInterval(watch);
      client?.end(true);
    },
  };
}

/** Timeouts for checks: `slowMs`, as a busy connection may delay a response; `checkMs` if there is reason to doubt the connection. */
export const mqtt = { connect, reconnectMs: 5000, patienceMs: 400, checkMs: 5000, slowMs: 15_000, watchMs: 10_000 };
