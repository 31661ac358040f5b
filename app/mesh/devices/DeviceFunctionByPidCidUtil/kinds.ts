import { AppGlobals } from '../../../core/AppGlobals';
import type { ProductInfo } from '../../../core/types/cloud';
import { panelLayout, SwitchLayoutConst } from '../panelLayouts';
import { findProduct } from '../PidCidCache';
import { can, catalogueTest, kindOf, type ProductTest } from './catalogueTest';

/** What kind of product it is, based on its catalogue entry. */

export const PALDRIX_SYSTEM = 'vantrelGW0';

const isSensorKind = (product: ProductInfo | undefined) => kindOf(product) === AppGlobals.APPEARANCE_GENERIC_SENSOR;
const isSwitchKind = (product: ProductInfo | undefined) => kindOf(product) === AppGlobals.APPEARANCE_MOTORIZED_SWITCH;
const isLowPower = (product: ProductInfo) => product.attributes?.lowPower;
const hasLoad = (product: ProductInfo) => can(product, AppGlobals.QX_PROFILE_FUNCTION_ID_ONOFF);

export const isSensor = catalogueTest(isSensorKind);
export const isHVAC = catalogueTest(product => kindOf(product) === AppGlobals.APPEARANCE_AIR_PANEL);
export const isSwitchWithLoad = catalogueTest(product => (isSwitchKind(product) || isSensorKind(product)) && hasLoad(product));
export const isSwitchNoWithLoad = catalogueTest(product => isSwitchKind(product) && !hasLoad(product));

/** Battery devices that sleep between uses. */
export const isPower = catalogueTest(isLowPower);
export const isPowerSensor = catalogueTest(product => isSensorKind(product) && isLowPower(product));
export const isPowerSwitch = catalogueTest(product => isSwitchKind(product) && isLowPower(product));

// products that the app can convert into others of the same company

/** The products that this one can be converted to, itself included; undefined for unlisted ones. */
const conversions = ({ attributes, companyId }: ProductInfo): (ProductInfo | undefined)[] =>
  (attributes?.convertibleProductIds ?? []).map(pid => findProduct(pid, companyId));

export const isLightChangePid = catalogueTest(product =>
  kindOf(product) === AppGlobals.APPEARANCE_GENERIC_LIGHT_SOURCE && conversions(product).length);
export const isSwitchChangePid = catalogueTest(product =>
  isSwitchKind(product) && conversions(product).length && !conversions(product).some(isSensorKind));
export const isSwitchSensorChangePid = catalogueTest(product =>
  (isSwitchKind(product) && conversions(product).some(isSensorKind)) || (isSensorKind(product) && conversions(product).some(isSwitchKind)));

export function getConvertibleProductIds(pid: number, cid: number): number[] {
  return findProduct(pid, cid)?.attributes?.convertibleProductIds ?? [];
}

type Product = { pid: number; cid: number };

/** True if the device can run as this other product, such as a panel with fewer keys. */
export const canBecome = (device: Product, other: Product): boolean =>
  device.cid === other.cid && device.pid !== other.pid && getConvertibleProductIds(device.pid, device.cid).includes(other.pid);

// curtains

const curtain = (type: string): ProductTest => catalogueTest(product =>
  kindOf(product) === AppGlobals.APPEARANCE_MOTORIZED_CURTAINS && product.attributes?.curtainType === type);

export const isCurtain1 = curtain('openingAndClosing');
export const isCurtainRollerShutter = curtain('rollerShutter');
export const isDreamCurtain = curtain('openingAndClosingWithAngle');
export const isRollerShutterWithAngleCurtain = curtain('rollerShutterWithAngle');

// gateways

const network = (...types: string[]): ProductTest => catalogueTest(product =>
  kindOf(product) === AppGlobals.APPEARANCE_NETWORK_DEVICE && types.includes(product.attributes?.gatewayType ?? ''));

export const isLanGateway = network('lan');
export const isWifiGateway = network('wifi');
export const isBridge = network('bridge');
export const isBridgeWithWIFIAndEthernetGateway = network('bridgeWithWIFIAndEthernet');
export const isGatewayWithWIFIAndEthernetGateway = network('GWwithWIFIandEthernet');
export const isHomekitGateway = network('homekit', 'GWwithWIFIandEthernet');
/** Its network module has firmware of its own. */
export const hasNetworkModule = network('bridge', 'bridgeWithWIFIAndEthernet', 'GWwithWIFIandEthernet');
export const isModule485 = network('notGateway');
export const isPaldrix = catalogueTest(product => product.attributes?.gatewayType === PALDRIX_SYSTEM);

// panels

export const isTimeSet = catalogueTest(product => product.attributes?.timeSet);
export const isBackgroundBrightness = catalogueTest(product => product.attributes?.backgroundBrightness);
export const isTimeSetAndBackgroundBrightness = catalogueTest(({ attributes }) => attributes?.timeSet && attributes.backgroundBrightness);

/** Each button has its own coloured backlight. */
export function isSwitchBgRGB(pid: number, cid: number): boolean {
  return panelLayout(pid, cid).slice(1).some(option => option.includes('rgb'));
}

export function isLowPowerButton135(pid: number, cid: number): boolean {
  return SwitchLayoutConst.getSwitchLayout(pid, cid) === SwitchLayoutConst.SWITCH6_LAYOUT3;
}

export function getSwitchLoadNum(pid: number, cid: number): number {
  const units = findProduct(pid, cid)?.attributes?.units ?? 1;
  return units || 3;
}
