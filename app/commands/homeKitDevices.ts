import { askGateway, tellGateway } from '../cloud/askGateway';
import { gatewayDocument, wholeList } from '../cloud/gatewayDocument';
import { AppGlobals } from '../core/AppGlobals';
import { text } from '../core/shape';

const portAndPath = `:${AppGlobals.HOMEKIT_PORT}/homekit/devices`;

/** A group's id, or a unit's address and number. */
const inHex = /^(?:([\dA-F]{12})([\dA-F]{2})|([\dA-F]{2,3}))$/i;

/** What the home gateway shows in HomeKit: one entry for each group, unit or scene. */
export const homeKitDevices = gatewayDocument<string[]>({
  async read() {
    const reply = await askGateway<{ devices?: unknown }>(portAndPath);
    return reply && wholeList(text).read(reply.devices)?.map(entry => (inHex.test(entry) ? entry.toUpperCase() : entry));
  },
  write: devices => tellGateway(portAndPath, { devices }),
});

/** A panel is shown as a whole, with all its keys. */
export const WHOLE_PANEL = 255;

const hex = (value: number): string => value.toString(16).toUpperCase().padStart(2, '0');

export const groupEntry = (groupId: number): string => hex(groupId);
export const unitEntry = (btAddr: string, index: number): string => btAddr.replaceAll(':', '') + hex(index);
export const airEntry = (airSystemName: string, index: number): string => `iraccs_${airSystemName}_${index}`;
export const sceneEntry = (sceneId: number): string => `scene_${sceneId}`;

/** The group or the unit that an entry stands for. */
export function readEntry(entry: string): { controlId: string | number; index: number } | undefined {
  const [, address, unit, group] = inHex.exec(entry) ?? [];
  if (address) return { controlId: address.match(/../g)!.join(':'), index: parseInt(unit, 16) };
  return group ? { controlId: parseInt(group, 16), index: 0 } : undefined;
}

/** The id of the scene that an entry stands for; undefined for all other entries. */
export function readSceneEntry(entry: string): number | undefined {
  const [, sceneId] = /^scene_(\d+)$/.exec(entry) ?? [];
  return sceneId === undefined ? undefined : Number(sceneId);
}

/**
 * Applies a user's changes to the current list: the user saw `before` and wants `wanted`. Changes by others since then are kept.
 * Scenes come last.
 */
export function changeEntries(now: readonly string[], before: readonly string[], wanted: readonly string[]): string[] {
  const isNew = (entry: string) => !before.includes(entry);
  const changed = [...now.filter(entry => isNew(entry) || wanted.includes(entry)), ...wanted.filter(entry => isNew(entry) && !now.includes(entry))];
  const isScene = (entry: string) => readSceneEntry(entry) !== undefined;
  return [...changed.filter(entry => !isScene(entry)), ...changed.filter(isScene)];
}
