import { bytesToHex, hexToBytes } from '@noble/ciphers/utils';
import * as SecureStore from 'expo-secure-store';
import { openDatabaseSync, type SQLiteDatabase } from 'expo-sqlite';
import { logError } from '../core/log';
import { randomBytes } from './random';
import type { StoreBackend } from './storeBackend';

const KEY_NAME = 'lumeno.store.key';

let database: SQLiteDatabase;

/** If the phone's credential store fails, the key lasts until the app closes, and the user must log in at each start. */
function secretKey(): Uint8Array {
  const key = randomBytes(32);
  try {
    const kept = SecureStore.getItem(KEY_NAME);
    if (kept) return hexToBytes(kept);
    SecureStore.setItem(KEY_NAME, bytesToHex(key));
  } catch (error) {
    logError('store key', error);
  }
  return key;
}

/** One table of texts in the app's private data; the key for secrets is in the phone's credential store. */
export const store: StoreBackend = {
  async open() {
    database = openDatabaseSync('config.db');
    database.execSync('PRAGMA journal_mode = WAL; CREATE TABLE IF NOT EXISTS config (key TEXT PRIMARY KEY NOT NULL, value TEXT NOT NULL)');
    const rows = database.getAllSync<{ key: string; value: string }>('SELECT key, value FROM config');
    return { entries: rows.map(({ key, value }): [string, string] => [key, value]), secretKey: secretKey() };
  },

  async write(key, value) {
    database.runSync('INSERT INTO config (key, value) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value', key, value);
  },
};
