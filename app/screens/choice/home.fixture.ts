import { AppGlobals } from '../../core/AppGlobals';
import { openCloudHome, store, type CloudHomeFixture } from '../../home/cloudHome.fixture';
import { joinMesh, unit } from '../../mesh/control/fakeMesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { network } from '../../platform/network';

/** For tests: a home as the server knows it, each of its units in the mesh too. */
export async function openJoinedHome(): Promise<CloudHomeFixture> {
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
  return fixture;
}
