import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import { deleteDemoGroup } from '../../home/configuration/demoGroups';
import { openLocalMesh } from '../../mesh/demo/localMesh';

function removeFirst<Item>(items: Item[], isIt: (item: Item) => boolean): void {
  const at = items.findIndex(isIt);
  if (at >= 0) items.splice(at, 1);
}

interface Item {
  controlId?: unknown;
  index?: unknown;
}

interface DemoRooms {
  /** The room to show: the given one while the home has it, else the first. */
  roomId: number;
  roomName: string;
  data: { groupId: number; name: string }[];
}

function roomsToShow(currentRoomId: number): DemoRooms | undefined {
  const opened = openLocalMesh();
  if (!opened?.mesh.netId) return undefined;
  const data = [...opened.mesh.rooms]
    .sort((a, b) => a.sort - b.sort)
    .filter(({ roomId }) => roomId !== 0 && roomId < AppGlobals.LIGHT_GROUP_NUM)
    .map(({ roomId, name }) => ({ groupId: roomId, name }));
  data.push({ groupId: 0, name: MessageCatalog.t('room0') });
  const room = data.find(({ groupId }) => groupId === currentRoomId) ?? data[0];
  return { roomId: room.groupId, roomName: room.name, data };
}

/** Without `unit`, deletes the first unit of the device. */
function deleteDemoDevice(address: string, unit?: number): void {
  const opened = openLocalMesh();
  if (!opened) return;
  const { devices, quick, scene } = opened.mesh;
  const isUnit = (index?: unknown) => unit === undefined || index === undefined || index === unit;
  const isIt = ({ controlId, index }: Item) => controlId === address && isUnit(index);
  removeFirst(devices, ({ btAddr, index }) => btAddr === address && isUnit(index));
  removeFirst(quick as Item[], isIt);
  for (const { item } of scene as { item?: Item[] }[]) if (item) removeFirst(item, isIt);
  opened.save();
}

/** Each tile's place in the list becomes its sort number. */
function saveSort(tiles: { isGroup: boolean; controlId: string | number; index: number }[]): void {
  const opened = openLocalMesh();
  if (!opened) return;
  tiles.forEach(({ isGroup, controlId, index }, i) => {
    const record = isGroup
      ? opened.mesh.groups.find(({ groupId }) => groupId === controlId)
      : opened.mesh.devices.find(device => device.btAddr === controlId && device.index === index);
    if (record) record.sort = i;
  });
  opened.save();
}

/** Access to the demo home for pages of tiles. */
export const Page2Demo = {
  roomsToShow,
  saveGroup: deleteDemoGroup,
  saveSort,
  deleteDevice: (isGroup: boolean, id: string | number, unit?: number) => (isGroup ? deleteDemoGroup(Number(id)) : deleteDemoDevice(String(id), unit)),
};
