import { settings } from '../core/settings';

/** A service of the type "mqtt" over "tcp". A home gateway names its own after the home's uid. */
export interface LanService {
  name: string;
  hostName: string;
  port: number;
}

export interface Discovery {
  /** Reports each service when it is found, perhaps more than once, until the returned function is called. */
  search(found: (service: LanService) => void): () => void;
}

const REPEAT_MS = 5000;

/** Browsers have no DNS-SD, so the server of the web app is asked for the services on its network. */
export const discovery: Discovery = {
  search(found) {
    if (!settings.discoveryUrl) return () => {};
    let isOver = false;
    let timer: ReturnType<typeof setTimeout>;
    const ask = async () => {
      const services = await fetch(settings.discoveryUrl)
        .then(reply => (reply.ok ? (reply.json() as Promise<LanService[]>) : []))
        .catch(() => []);
      if (isOver) return;
      services.forEach(found);
      timer = setTimeout(ask, REPEAT_MS);
    };
    void ask();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  },
};
