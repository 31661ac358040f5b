import { success, type Services } from './services';

interface MusicSystem {
  uuid: string;
  name: string;
  /** Address and port, joined by a colon. */
  ip: string;
  conn?: boolean;
  playList?: { id: number; name: string }[];
  play?: boolean;
  playing?: number;
}

const PLAY_LISTS = [{ id: 1, name: 'Morning' }, { id: 2, name: 'Evening' }];

const isAddress = /^[\d.]+:21501$/;

/** Background-music systems that the home gateway reaches over TCP. */
export class GatewayMusic {
  systems: MusicSystem[] = [{ uuid: 'music-1', name: 'Lounge', ip: '192.168.1.20:21501', conn: true, playList: PLAY_LISTS }];

  readonly services: Services = {
    '9090 GET /3rd/harluneMusic/status': () => ({ status: this.systems }),
    '9090 POST /3rd/harluneMusic/setIP': ({ tcpInfos }) => {
      const isNew = ({ uuid }: MusicSystem) => !this.systems.some(system => system.uuid === uuid);
      // A new system reports its own playlists. Known systems lose theirs if the request doesn't include them.
      this.systems = ((tcpInfos ?? []) as MusicSystem[]).map(system => ({ ...(isNew(system) && { playList: PLAY_LISTS }), ...system, conn: isAddress.test(system.ip) }));
      return success;
    },
    '9090 POST /3rd/harluneMusic/selectList': ({ uuid, id }) => this.change(uuid, { playing: Number(id), play: true }),
    '9090 POST /3rd/harluneMusic/play': ({ uuid, play }) => this.change(uuid, { play: Boolean(play) }),
  };

  private change(uuid: unknown, changes: Partial<MusicSystem>): object {
    const system = this.systems.find(one => one.uuid === uuid);
    if (system) Object.assign(system, changes);
    return { success: system !== undefined };
  }
}
