import { AppGlobals } from '../../core/AppGlobals';
import { hideToast } from '../../core/feedback';
import { forgetMesh } from '../../core/lifetimes';
import type { Screen } from '../../core/Screen';
import { openCloudHome, settled, store, type CloudHomeFixture } from '../../home/cloudHome.fixture';
import { joinMesh, unit } from '../../mesh/control/fakeMesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { network } from '../../platform/network';

export interface JoinedHome extends CloudHomeFixture {
  /** Opens the page and waits until it has loaded everything. It closes with the home. */
  open<Page extends Screen<object>>(page: Page): Promise<Page>;
}

/** For tests: a home as the server knows it, each of its units in the mesh too. */
export async function openJoinedHome(): Promise<JoinedHome> {
  const fixture = await openCloudHome();
  loadProducts(AppGlobals.APPERANCE);
  const { units, groups, unitGroups } = fixture.home;
  const deviceUnits = units.map(record => ({
    ...record, group: unitGroups.filter(link => link.bdAddr === record.bdAddr && link.unit === record.unit).map(({ groupId }) => groupId),
  }));
  joinMesh(deviceUnits.map(({ bdAddr, unit: index, appearanceType: apperanceType, pid, cid, name, group }) => unit({
    controlId: bdAddr, index, name, group, pid, cid, apperanceType, isLevel: pid !== 7 && pid !== 23, isCtl: [37, 45].includes(pid), isHsl: pid === 45,
    isSensor: true, deviceFunction: ['oneCmdMultiDevices'], temperature: 0, hue: 0, saturation: 0,
  })));
  AppGlobals.UUID = 'lakeside';
  store('homeGroup', { groups });
  store('homeDeviceUnitGroups', { deviceUnits });
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  hideToast();
  const opened: Screen<object>[] = [];
  return {
    ...fixture,
    async open(page) {
      opened.push(page);
      page.mount();
      await settled();
      return page;
    },
    close() {
      for (const page of opened) if (page.isMounted) page.unmount();
      forgetMesh();
      return fixture.close();
    },
  };
}
