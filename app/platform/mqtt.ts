import type { MqttClient } from 'mqtt';
import { logError } from '../core/log';
import { transportFor } from './mqttTransport';

interface MqttHandlers {
  /** On every connect, also after a loss. Subscriptions are the caller's to renew. */
  connected(): void;
  /** The broker is gone, refuses or cannot be reached. The connection goes on trying by itself. */
  lost(): void;
  message(topic: string, text: string): void;
}

export interface MqttConnection {
  readonly isConnected: boolean;
  subscribe(topic: string, qos: 0 | 1): void;
  unsubscribe(topic: string): void;
  /** True once the broker has the message. Without a connection it is dropped, never kept for later. */
  publish(topic: string, text: string): Promise<boolean>;
  /** For one that may have died while the app slept, or with its network. What is published proves it as well. */
  prove(): void;
  close(): void;
}

let library: Promise<typeof import('mqtt')> | undefined;

/** It is large, and at the start of the app the requests that lead home go first. */
function getLibrary(): Promise<typeof import('mqtt')> {
  library ??= new Promise(resolve => setTimeout(resolve, mqtt.patienceMs)).then(() => import('mqtt')).catch(error => {
    library = undefined;
    throw error;
  });
  return library;
}

/** Connects with an empty client id. Neither a lamp nor a door may move minutes after the tap: nothing is resent. */
function connect(address: string, username: string, handlers: MqttHandlers): MqttConnection {
  let client: MqttClient | undefined;
  let isClosed = false;
  let retry: ReturnType<typeof setTimeout>;
  /** Lamps must not look reachable, or stay out of reach, for the minute in which the protocol itself notices. */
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

  /** A browser may be offline when it is to fetch the library. */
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

  /** A connection that has died without a word would look alive for a minute. Silent for so long, it is made anew. */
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
    prove() {
      // The one under way may wait for longer.
      clearTimeout(proof);
      proof = undefined;
      ask(mqtt.proofMs);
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

/** A full line may hold an answer back for `slowMs`; only where there is reason to doubt the connection, `proofMs` are enough. */
export const mqtt = { connect, reconnectMs: 5000, patienceMs: 400, proofMs: 5000, slowMs: 15_000, watchMs: 10_000 };
