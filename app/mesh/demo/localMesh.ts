import { AppGlobals } from '../../core/AppGlobals';
import { readJson, writeJson } from '../../core/ConfigStore';
import type { LocalMesh } from '../../core/types/localHome';
import { BleUtil } from '../BleUtil';

/** The first mesh of the current home in the local home document; `save` writes the document back. */
export function openLocalMesh(): { mesh: LocalMesh; save: () => void } | undefined {
  AppGlobals.NET_INDEX = BleUtil.getNetIndex();
  const document = readJson('data');
  const mesh = document?.data[AppGlobals.NET_INDEX]?.netData?.[0];
  if (!mesh) return undefined;
  // Some documents hold the ids as strings.
  for (const room of mesh.rooms ?? []) room.roomId = Number(room.roomId);
  return { mesh, save: () => writeJson('data', document) };
}
