import { AppGlobals } from '../../core/AppGlobals';
import { kindsOn, tabOfProduct, type DeviceKind, type Tab } from '../../core/deviceKinds';
import type { MessageKey } from '../../core/MessageCatalog';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';
import type { FoundDevice } from './DeviceScan';

/** What can be added one at a time. */
export interface AddingKind {
  name: MessageKey;
  /** Whether the scan for this kind lists the device. */
  lists(device: FoundDevice): boolean;
  /** It belongs to no room. */
  isWithoutRoom?: boolean;
  /** A new room can be made for it. */
  takesNewRoom?: boolean;
  /** Creates the records without asking for a name. Resolves with an error message, if any. */
  register?(unit: DeviceUnitRecord): Promise<string | undefined>;
  /** The kinds of units that the user names; by default those of the light tab, climate devices and gateways. */
  units?: readonly DeviceKind[];
}

const { isBridge, isBridgeWithWIFIAndEthernetGateway, isModule485 } = DeviceFunctionByPidCidUtil;

export const isAnyBridge = (pid: number, cid: number): boolean => isBridge(pid, cid) || isBridgeWithWIFIAndEthernetGateway(pid, cid);

const standsOn = (tab: Tab) => ({ apperance }: FoundDevice): boolean => tabOfProduct(apperance) === tab;

export const addingKinds = {
  lightOrSwitch: {
    name: 'add_light_switch',
    takesNewRoom: true,
    lists: device => standsOn('light')(device) && SwitchLayoutConst.getSwitchLayout(device.pid, device.cid) !== SwitchLayoutConst.SWITCH_LAYOUT_FNPK,
  },
  curtain: { name: 'add_curtain', takesNewRoom: true, units: kindsOn('curtain'), lists: standsOn('curtain') },
  sensor: { name: 'add_sensor', takesNewRoom: true, units: kindsOn('sensor'), lists: standsOn('sensor') },
  airPanel: { name: 'air_conditioning_panel', lists: ({ apperance }) => apperance === AppGlobals.APPEARANCE_AIR_PANEL },
  bridge: { name: 'bridge', isWithoutRoom: true, lists: ({ pid, cid }) => isAnyBridge(pid, cid) },
  serialModule: { name: 'add_module', isWithoutRoom: true, units: [AppGlobals.MODULE485], lists: ({ pid, cid }) => isModule485(pid, cid) },
} satisfies Record<string, AddingKind>;

/** Kind of a device that was found by its QR code. That may be a panel that no scan lists. */
export const kindOf = (device: FoundDevice): AddingKind => Object.values<AddingKind>(addingKinds).find(kind => kind.lists(device)) ?? addingKinds.lightOrSwitch;
