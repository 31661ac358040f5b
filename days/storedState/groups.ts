import type { GroupRecord } from '../../app/core/types/cloud';
import { until } from '../clock';
import type { Day, Step } from '../Day';
import type { Person } from '../Person';
import type { SeededRandom } from '../SeededRandom';
import { homeOf, unitsOf } from './home';
import { closes, newName, opens } from './pages';
import { roomsOf } from './rooms';

const FIRST_GROUP = 160;

const kindOf = ({ parentGroupId = 0 }: GroupRecord) => (parentGroupId < 32 ? 'light' : 'curtain');

const chosenGroup = (who: Person, day: Day, random: SeededRandom) => random.one(homeOf(who, day).groups.filter(({ groupId }) => groupId >= FIRST_GROUP));

/** Opens the settings of a group. */
const settings = (who: Person, { groupId, name, ...group }: GroupRecord) => opens(who, 'DeviceSetting', {
  updateControlId: groupId, updateIndex: 0, updateName: name, isUpdateGroup: true, tag: 'Page2', updateMemberCount: 2, version: '',
  updateApperanceType: kindOf({ groupId, name, ...group }), pid: 0, cid: 0,
});

export const groups: Record<string, Step> = {
  async 'makes a group'(who, day, random) {
    const unit = random.one(unitsOf(who).filter(({ apperanceType, group }) => ['light', 'curtain'].includes(apperanceType) && group.some(id => id % 32 && id < 64)));
    if (!unit) return undefined;
    const roomId = unit.group.find(id => id % 32 && id < 64)!;
    const page = await opens(who, 'ChooseDevice', { name: '', roomId, apperanceType: unit.apperanceType, btAddr: unit.controlId, unitIndex: unit.index, callback() {} });
    const others = (page.state.sections ?? []).flatMap(({ items }) => items).filter(({ key }) => !page.state.ticked.has(key));
    const chosen = random.some(others, 3);
    for (const item of chosen) page.tickItem(item);
    await page.confirm();
    const name = newName('Group', random);
    if (page.state.isNaming) void page.create(name);
    await closes(who, page, () => !page.state.isBusy);
    return `${name}: ${[unit, ...chosen].map(one => one.name).join(', ')}`;
  },
  async 'changes who is in a group'(who, day, random) {
    const group = chosenGroup(who, day, random);
    if (!group) return undefined;
    const { groupId, name, parentGroupId: roomId = 0 } = group;
    const page = await opens(who, 'EditGroup', { name, roomId, apperanceType: kindOf(group), tag: 'DeviceSetting', groupId, callback() {} });
    const turned = random.some((page.state.sections ?? []).flatMap(({ items }) => items), 3);
    for (const item of turned) page.tickItem(item);
    const told = turned.map(item => `${item.name} ${page.state.ticked.has(item.key) ? 'in' : 'out'}`);
    void page.done();
    await closes(who, page, () => !page.state.isBusy);
    return `${name}: ${told.join(', ')}`;
  },
  async 'renames a group'(who, day, random) {
    const group = chosenGroup(who, day, random);
    if (!group) return undefined;
    const page = await settings(who, group);
    page.type({ name: newName('Group', random) });
    await page.save();
    return `${group.name}: ${page.name}`;
  },
  async 'moves a group into another room'(who, day, random) {
    const group = chosenGroup(who, day, random);
    const room = random.one(roomsOf(who, day, { base: group && kindOf(group) === 'curtain' ? 32 : 0 }));
    if (!group || !room) return undefined;
    const page = await settings(who, group);
    page.setState({ roomId: room.groupId });
    await page.save();
    return `${group.name}: ${room.name}`;
  },
  async 'dissolves a group'(who, day, random) {
    const group = chosenGroup(who, day, random);
    if (!group) return undefined;
    const page = await settings(who, group);
    await page.ungroup();
    // The page closes before the server has deleted the group, which takes several requests. Until then, others would still add lamps to it.
    await until(() => !homeOf(who, day).groups.includes(group));
    return group.name;
  },
};
