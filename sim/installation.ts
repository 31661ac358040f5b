import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { text } from 'node:stream/consumers';

/** A simulated fault, active while it is in the list. `route` may include the method ("PUT /api…"), and is a prefix unless "$" ends it. */
export interface Fault {
  route: string;
  kind: 'error' | 'status' | 'silence' | 'slow' | 'cut';
  /** Text of `error`, number of `status`, or milliseconds of `slow`. */
  value?: string | number;
  /** The fault ends after this many requests. */
  times?: number;
}

interface LogEntry {
  /** "bridge", "cloud", "catalogue", "gateway", "mqtt", … */
  at: string;
  what: string;
  details?: unknown;
}

export interface Request {
  method: string;
  path: string;
  /** The query string as it was sent. */
  search: string;
  query: URLSearchParams;
  headers: IncomingMessage['headers'];
  body: unknown;
}

export interface Reply {
  status?: number;
  headers?: Record<string, string>;
  /** Sent as JSON unless it is a text or bytes. */
  body?: unknown;
}

type Handler = (request: Request) => Reply | undefined | Promise<Reply | undefined>;

type Upgrade = (request: IncomingMessage, socket: Duplex, head: Buffer) => void;

/** Maximum number of log entries, as `npm start` may run for weeks. */
const LONGEST_LOG = 20_000;

/**
 * What stands outside the app: lamps, cloud and gateway, in one process. Each part registers its
 * routes here; all of them share the log and the faults that tests ask for.
 */
export class Installation {
  readonly log: LogEntry[] = [];
  readonly faults: Fault[] = [];

  private readonly routes: { prefix: string; at: string; handler: Handler }[] = [];
  private readonly upgrades = new Map<string, Upgrade>();
  private readonly endings: (() => void | Promise<void>)[] = [];
  private server?: Server;

  /** A PUT request replaces the faults of a running installation. */
  constructor() {
    this.route('page', '/sim/faults', ({ method, body }) => {
      if (method === 'PUT') this.faults.splice(0, this.faults.length, ...(body as Fault[]));
      return { body: this.faults };
    });
  }

  /** Routes are asked in the order of registration; the first that answers wins. */
  route(at: string, prefix: string, handler: Handler): void {
    this.routes.push({ prefix, at, handler });
  }

  webSocket(path: string, upgrade: Upgrade): void {
    this.upgrades.set(path, upgrade);
  }

  onStop(ending: () => void | Promise<void>): void {
    this.endings.push(ending);
  }

  record(at: string, what: string, details?: unknown): void {
    this.log.push({ at, what, details });
    if (this.log.length > LONGEST_LOG) this.log.splice(0, LONGEST_LOG / 2);
  }

  /** Processes a message. If that fails, the error is logged, and other clients aren't affected. */
  async handle(at: string, step: () => unknown): Promise<void> {
    try {
      await step();
    } catch (error) {
      this.fail(at, 'message', error);
    }
  }

  private fail(at: string, what: string, error: unknown): void {
    this.record(at, `${what} failed`, String(error));
    console.error(at, what, error);
  }

  get url(): string {
    return `http://localhost:${(this.server?.address() as AddressInfo).port}`;
  }

  /** Port 0 takes a free one. Only this machine gets in, unless another host is named. */
  async listen(port: number, host = '127.0.0.1'): Promise<void> {
    this.server = createServer((request, response) => void this.answer(request, response));
    this.server.on('upgrade', (request, socket, head) => {
      const upgrade = this.upgrades.get((request.url ?? '/').split('?')[0]);
      if (upgrade) upgrade(request, socket, head);
      else socket.destroy();
    });
    await new Promise<void>((resolve, reject) => this.server!.once('error', reject).listen(port, host, resolve));
  }

  async stop(): Promise<void> {
    for (const end of this.endings.reverse()) await end();
    this.server?.closeAllConnections();
    await new Promise(resolve => (this.server ? this.server.close(resolve) : resolve(undefined)));
  }

  /** Serves one request; gateways that listen on ports of their own use it too. */
  async answer(incoming: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      await this.reply(incoming, response);
    } catch (error) {
      // The client has disconnected, for example because its page was closed.
      if (response.destroyed) return;
      this.fail('page', `${incoming.method} ${incoming.url}`, error);
      response.writeHead(500).end();
    }
  }

  private async reply(incoming: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(incoming.url ?? '/', 'http://localhost');
    // A HEAD request gets the same answer; Node.js drops its body.
    const method = !incoming.method || incoming.method === 'HEAD' ? 'GET' : incoming.method;
    const cors = {
      'access-control-allow-origin': incoming.headers.origin ?? '*',
      'access-control-allow-headers': incoming.headers['access-control-request-headers'] ?? '*',
      'access-control-allow-methods': 'GET, POST, PUT, DELETE, OPTIONS',
      'access-control-expose-headers': 'skyfern-id',
    };
    if (method === 'OPTIONS') return void response.writeHead(204, cors).end();

    const request = { method, path: url.pathname, search: url.search, query: url.searchParams, headers: incoming.headers, body: parse(await text(incoming)) };
    const reply = await this.serve(request);
    if (!reply) return;
    const { status = 200, headers, body, isCut } = reply;
    const isRaw = typeof body === 'string' || body instanceof Uint8Array;
    response.writeHead(status, { 'content-type': isRaw ? 'text/plain;charset=UTF-8' : 'application/json;charset=UTF-8', ...cors, ...headers });
    const content = isRaw ? body : JSON.stringify(body ?? {});
    if (isCut) return void response.write(content.slice(0, content.length / 2), () => response.destroy());
    response.end(content);
  }

  /** Returns the reply, or undefined if a fault leaves the request unanswered. */
  async serve(request: Request): Promise<Reply & { isCut?: boolean } | undefined> {
    const { method, path, search } = request;
    for (const { prefix, at, handler } of this.routes) {
      if (!path.startsWith(prefix)) continue;
      const fault = at === 'page' ? undefined : this.takeFault(request);
      if (fault?.kind === 'silence') return void this.record(at, `${method} ${path}`, 'silence');
      if (fault?.kind === 'slow') await new Promise(resolve => setTimeout(resolve, Number(fault.value)).unref());
      const reply = fault?.kind === 'error' ? { body: { error: fault.value ?? 'refused' } }
        : fault?.kind === 'status' ? { status: Number(fault.value), body: '' }
        : await handler(request);
      if (!reply) continue;
      if (at !== 'page') this.record(at, `${method} ${path}${search}`, request.body);
      return { ...reply, isCut: fault?.kind === 'cut' };
    }
    return { status: 404 };
  }

  private takeFault({ method, path }: Request): Fault | undefined {
    const index = this.faults.findIndex(({ route }) => `${path}$`.startsWith(route) || `${method} ${path}$`.startsWith(route));
    const fault = this.faults[index];
    if (fault?.times !== undefined && --fault.times <= 0) this.faults.splice(index, 1);
    return fault;
  }
}

export function parse(body: string): unknown {
  if (!body) return undefined;
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}
