import { askGateway, tellGateway } from '../cloud/askGateway';
import { gatewayDocument, wholeList } from '../cloud/gatewayDocument';
import { AppGlobals } from '../core/AppGlobals';
import { anything, key, record, text } from '../core/shape';
import type { MusicSystem } from '../core/types/gateway';

const { HOMEKIT_MUSIC_PORT, GET_MUSIC_BRISELL, SET_MUSIC_BRISELL } = AppGlobals;

/** Play lists are written back unchanged. */
const systems = wholeList(record<MusicSystem>({ uuid: key, name: text, ip: text, playList: anything }));

/** The background-music systems that the home gateway reaches. */
export const musicSystems = gatewayDocument<MusicSystem[]>({
  async read() {
    const reply = await askGateway<{ status?: unknown }>(`:${HOMEKIT_MUSIC_PORT}${GET_MUSIC_BRISELL}`);
    return reply && systems.read(reply.status);
  },
  write: tcpInfos => tellGateway(`:${HOMEKIT_MUSIC_PORT}${SET_MUSIC_BRISELL}`, { tcpInfos }),
});

const PORT = 21501;

/** Without the port, which is always the same. */
export const musicHost = (ip: string): string => ip.split(':')[0].trim();
export const musicAddress = (host: string): string => `${musicHost(host)}:${PORT}`;
