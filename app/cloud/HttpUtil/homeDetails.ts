import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, readJson, writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { logError } from '../../core/log';
import type { LocalHome } from '../../core/types/localHome';
import { getNetIndex } from '../../mesh/BleUtil/localHome';
import type { ServerReply } from './outcome';

/** The details of the current home bring its local document, as JSON text under `config`. */
export function applyHomeDetails({ body }: ServerReply): void {
  try {
    const { config, version } = body as { config: string; version: number };
    const home = JSON.parse(config) as LocalHome;
    AppGlobals.PRE_CONFIG = config;
    home.uuid ||= AppGlobals.UUID;
    writeJson('data', { data: [home] });
    AppGlobals.VERSION = version;
    events.emit('sync_server_data', 0);
  } catch (error) {
    logError('HttpUtil home details', error);
  }
}

/** The server no longer knows the current home: it leaves the local document too. */
export function forgetMissingHome(): void {
  const homes = readJson('data')?.data ?? [];
  AppGlobals.NET_INDEX = getNetIndex();
  if (AppGlobals.NET_INDEX === -1) return;
  homes.splice(AppGlobals.NET_INDEX, 1);
  ConfigStore.putValue('using', '0');
  writeJson('data', { data: homes });
  events.emit('create', HomeChange.GONE);
}
