import { AppGlobals } from '../../core/AppGlobals';
import { readJson, writeJson } from '../../core/ConfigStore';
import type { LocalMesh } from '../../core/types/localHome';
import { BleUtil } from '../BleUtil';

/** The current home's first mesh in the local home document, with what writes the document back. */
export function openLocalMesh(): { mesh: LocalMesh; save: () => void } | undefined {
  AppGlobals.NET_INDEX = BleUtil.getNetIndex();
  const document = readJson('data');
  const mesh = document?.data[AppGlobals.NET_INDEX]?.netData?.[0];
  return mesh && { mesh, save: () => writeJson('data', document) };
}
