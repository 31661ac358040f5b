import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import type { AppEvents } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { getApperance } from '../../mesh/devices/products';
import { curtainSettings, lightSettings, readOldSettings, type OldSettings } from './oldSettings';
import { readPanelSettings } from './panelSettings';
import type { Replacement } from './Replacement';
import { replacing } from './Replacing';
import { readSensorSettings } from './sensorSettings';

/** What differs between the pages that replace a device. */

export interface OldDevice {
  btAddr: string;
  pid: number;
  cid: number;
  apperanceType: DeviceKind;
}

type Found = AppEvents['scan_data'];

export interface ReplacementRules {
  /** Whether the scan offers this device as a replacement. */
  offers(old: OldDevice, found: Found): boolean;
  start(old: OldDevice, found: Pick<Found, 'btAddr' | 'pid' | 'cid' | 'level'>): void;
}

const isPanelOf = ({ cid }: Pick<OldDevice, 'cid'>, found: Found) => found.apperance === AppGlobals.APPEARANCE_MOTORIZED_SWITCH && found.cid === cid;

/** A load of a wall switch is a light of its own, but the whole switch is replaced, with its keys. */
const isPanel = ({ pid, cid }: Pick<OldDevice, 'pid' | 'cid'>) =>
  getApperance(cid, pid) === AppGlobals.APPEARANCE_MOTORIZED_SWITCH || DeviceFunctionByPidCidUtil.isSwitchSensorChangePid(pid, cid);

const readLight = (btAddr: string, found: Replacement['found']): Promise<OldSettings> =>
  isPanel(found) ? readPanelSettings(btAddr, found) : readOldSettings(btAddr, found, lightSettings);

/** Another panel of the maker, with other keys or loads, will do. */
export const onPanelPage: ReplacementRules = {
  offers: isPanelOf,
  start({ btAddr }, { btAddr: newAddr, pid, cid, level }) {
    // A new object, which the direct link completes.
    const found = { btAddr: newAddr, pid, cid, level };
    replacing.start({ btAddr, found, read: () => readPanelSettings(btAddr, found) });
  },
};

/** A sensor is replaced by one of the same product. */
export const onSensorPage: ReplacementRules = {
  offers: ({ pid }, found) => found.pid === pid,
  start: ({ btAddr }, found) => replacing.start({ btAddr, found, read: () => readSensorSettings(btAddr, found) }),
};

/** On the lights tab another product of the same kind will do. */
export const onLightsTab: ReplacementRules = {
  offers: (old, found) => (isPanel(old) ? isPanelOf(old, found) : found.pid === old.pid || found.apperance === AppGlobals.APPEARANCE_GENERIC_LIGHT_SOURCE),
  start: ({ btAddr }, found) => replacing.start({ btAddr, found, read: () => readLight(btAddr, found) }),
};

/** On the curtains tab another curtain of the maker will do. */
export const onCurtainsTab: ReplacementRules = {
  offers: ({ pid, cid }, found) => found.pid === pid || (found.apperance === AppGlobals.APPEARANCE_MOTORIZED_CURTAINS && found.cid === cid),
  start: ({ btAddr }, found) => replacing.start({ btAddr, found, read: () => readOldSettings(btAddr, found, curtainSettings) }),
};

/** The page of a room takes only the same product, in any mode, and needs no direct link. */
export const onRoomPage: ReplacementRules = {
  offers: (old, found) => found.pid === old.pid || DeviceFunctionByPidCidUtil.canBecome(found, old),
  start: ({ btAddr, apperanceType }, found) => replacing.start({
    btAddr, found, isWithoutLink: true, loading: LoadingKind.ADD_DEVICE,
    read: () => (apperanceType === AppGlobals.CURTAIN_TYPE ? readOldSettings(btAddr, found, curtainSettings) : readLight(btAddr, found)),
  }),
};
