import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, readJson, writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { logError } from '../../core/log';
import type { LocalHome } from '../../core/types/localHome';
import { getNetIndex } from '../../mesh/BleUtil/localHome';
import type { ServerReply } from './outcome';

/** Stores the local document of the current home, which the home's details contain as JSON text in `config`. */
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

/** Removes the current home from the local document too, as the server no longer knows it. */
export function forgetMissingHome(): void {
  const homes = readJson('data')?.data ?? [];
  AppGlobals.NET_INDEX = getNetIndex();
  if (AppGlobals.NET_INDEX === -1) return;
  homes.splice(AppGlobals.NET_INDEX, 1);
  ConfigStore.putValue('using', '0');
  writeJson('data', { data: homes });
  events.emit('create', HomeChange.GONE);
}
