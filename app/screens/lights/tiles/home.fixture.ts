import { feedback, hideToast } from '../../../core/feedback';
import type { Screen } from '../../../core/Screen';
import type { GroupRecord } from '../../../core/types/cloud';
import { storeHome } from '../../../core/store.fixture';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { bridge, joinMesh } from '../../../mesh/control/fakeMesh';

const group = (groupId: number, name: string, groupType = 'lightGroupType') => ({ groupId, name, groupType, sort: groupId }) as GroupRecord;

export const address = (name: string) => `${name}:00:00:00:00:00`;

export const rest = () => new Promise(resolve => setTimeout(resolve));

/** Returns the current toast and hides it. */
export function toast(): string | undefined {
  const text = feedback.get().toast?.text;
  hideToast();
  return text;
}

/** For tests: a home whose server knows these units, of which the mesh reports all but the last `silent`. */
export function openHome(units: DeviceUnitRecord[], silent = 0): void {
  joinMesh(units.slice(0, units.length - silent));
  storeHome('home', {
    homeGroup: { groups: [group(0, 'All'), group(1, 'Study'), group(2, 'Attic'), group(160, 'Spots', 'groupGroupType')] },
    homeDeviceUnitGroups: {
      deviceUnits: units.map(({ controlId, index, name, group: groups, apperanceType, pid, cid }, sort) => (
        { bdAddr: controlId, unit: index, name, group: groups, appearanceType: apperanceType, pid, cid, appId: 1, attr: {}, visible: true, quick: false, sort })),
    },
  });
}

/** Opens the page, in front of all others. */
export async function openPage<Page extends Screen<object>>(page: Page): Promise<Page> {
  page.mount();
  page.focus();
  await rest();
  bridge.sent();
  return page;
}
