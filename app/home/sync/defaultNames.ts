import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppIdUtil } from '../../commands/AppIdUtil';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';
import { nameGivenHere, updateDeviceName } from '../configuration/configurationDevices';
import { cachedCloudUnits } from '../data/cloudUnits';
import { FennickSwitchUtil } from '../gateway/FennickSwitchUtil';

/** What the devices of a batch are called until someone gives them a better name. */

const ofPanels: Readonly<Record<number, MessageKey>> = {
  8: 'button8_switch', 6: 'button6_switch', 4: 'button4_switch', 3: 'button3_switch', 2: 'button2_switch', 1: 'button1_switch',
};

const { SWITCH_LAYOUT_FNPK, SWITCH_LAYOUT_QVR } = SwitchLayoutConst;

const ofFirmware: readonly (readonly [appIds: readonly number[], name: MessageKey])[] = [
  [AppIdUtil.SHE_LIGHT, 'she_light'],
  [AppIdUtil.CIXI_LIGHT, 'cixi_light'],
  [AppIdUtil.TONG_LIGHT, 'tong_light'],
  [AppIdUtil.GUIDAOSHE_LIGHT, 'guidaoshe_light'],
  [AppIdUtil.DAI_LIGHT, 'dai_light'],
  [AppIdUtil.QIUPAO_LIGHT, 'qiupao_light'],
  [AppIdUtil.KAIHE_CURTAIN, 'kaihe_curtain'],
  [AppIdUtil.JUAN_CURTAIN, 'juan_curtain'],
  [AppIdUtil.EXIST_SENSOR, 'exist_sensor'],
];

type Product = Pick<DeviceUnitRecord, 'controlId' | 'appId' | 'pid' | 'cid'>;

function kindOf({ appId, pid, cid }: Product): MessageKey | undefined {
  const buttons = SwitchLayoutConst.getSwitchButtons(pid, cid);
  if (ofPanels[buttons]) return ofPanels[buttons];
  const layout = SwitchLayoutConst.getSwitchLayout(pid, cid);
  if (buttons === 0 && (layout === SWITCH_LAYOUT_FNPK || layout === SWITCH_LAYOUT_QVR)) return 'button0_switch';
  return ofFirmware.find(([appIds]) => appIds.includes(appId))?.[1];
}

/** "Spotlight1", "Spotlight2"; the address for a device of which nothing is known. */
export function defaultNames(devices: readonly Product[]): string[] {
  const counts = new Map<MessageKey, number>();
  return devices.map(device => {
    const kind = kindOf(device);
    if (!kind) return device.controlId;
    const count = (counts.get(kind) ?? 0) + 1;
    counts.set(kind, count);
    return MessageCatalog.t(kind) + count;
  });
}

/** Names the devices themselves at once, and their records when `recorded` resolves. Resolves with true if the cloud has all names. */
export async function updateAllName(devices: readonly DeviceUnitRecord[], recorded: Promise<void>, isSameMesh: () => boolean): Promise<boolean> {
  const names = defaultNames(devices);
  devices.forEach(({ controlId, pid, cid }, index) => {
    if (SwitchLayoutConst.getSwitchLayout(pid, cid) === SWITCH_LAYOUT_FNPK) FennickSwitchUtil.setFennickSwitch(controlId);
    updateDeviceName(controlId, names[index]);
  });
  await recorded;
  if (!isSameMesh()) return true;
  const cloud = cachedCloudUnits();
  let areNamed = true;
  for (const [place, { controlId }] of devices.entries()) {
    for (const { unit } of cloud?.ofDevice.get(controlId) ?? []) {
      // Over a slow network this takes minutes, and the user may have renamed the device meanwhile.
      if (nameGivenHere(controlId) !== names[place]) break;
      const { error } = await DeviceUnitService.updateDeviceUnit(controlId, unit, { name: names[place] });
      if (!isSameMesh()) return true;
      if (error) areNamed = false;
    }
  }
  return areNamed;
}
