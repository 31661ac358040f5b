import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import type { ProductInfo } from '../../core/types/cloud';

/** Lists of products by type. Each has its product ids in `_PID` and, at the same index, their companies in `_CID`. */
const rebuiltLists = [
  'CURTAIN1', 'CURTAIN2', 'POWER_SWITCH', 'POWER_SENSOR',
  'BUTTON1_SETTING', 'BUTTON2_SETTING', 'BUTTON3_SETTING', 'BUTTON4_SETTING', 'BUTTON6_SETTING', 'BUTTON8_SETTING', 'BUTTON10_SETTING',
  'BUTTON_SETTING_D8', 'BUTTON_SETTING_TIME', 'BUTTON_SETTING_SWITCH', 'BUTTON_SETTING_LOAD', 'BUTTON_SETTING_BACKGROUND_BRIGHTNESS',
  'PWM5', 'SENSOR', 'SENSOR_SWITCH', 'CURRENT_SWITCH', 'LOOP_HSL_CTL', 'LOOP_CTL', 'LOOP_RGB', 'LOOP_RGB2',
] as const;

/** These also keep products from earlier catalogues and from the mesh itself. */
type LastingList = 'BUTTON_SETTING' | 'BUTTON_SETTING_2LOAD' | 'BUTTON_SETTING_3LOAD' | 'BUTTON_SETTING_4LOAD';

export type ProductList = (typeof rebuiltLists)[number] | LastingList;

const include = (list: number[], id: number): void => {
  if (!list.includes(id)) list.push(id);
};

function add(name: ProductList, { productId, companyId }: ProductInfo): void {
  AppGlobals[`${name}_PID`].push(productId);
  AppGlobals[`${name}_CID`].push(companyId);
}

/** Adds each id only if its list lacks it, so the two lists don't match by index. */
export function addOnce(name: ProductList, productId: number, companyId: number): void {
  include(AppGlobals[`${name}_PID`], productId);
  include(AppGlobals[`${name}_CID`], companyId);
}

const isComplete = ({ attributes }: ProductInfo): boolean =>
  !!attributes && !!attributes.convertibleProductIds && attributes.maxPower !== undefined && !!attributes.light && !!attributes.panel;

const hasLoad = ({ functions }: ProductInfo): boolean => !!functions?.includes(AppGlobals.QX_PROFILE_FUNCTION_ID_ONOFF);

function addSensor(product: ProductInfo): void {
  const { productId, companyId, attributes: { lowPower, convertibleProductIds = [] } } = product;
  add('SENSOR', product);
  if (lowPower) add('POWER_SENSOR', product);
  for (const id of convertibleProductIds) include(AppGlobals.SENSOR_SWITCH_PID, Math.trunc(Number(id)));
  if (convertibleProductIds.length) AppGlobals.SENSOR_SWITCH_CID.push(companyId);
  if (hasLoad(product)) addOnce('BUTTON_SETTING_LOAD', productId, companyId);
}

function addSwitch(product: ProductInfo): void {
  const { productId, companyId, attributes: { lowPower, timeSet, backgroundBrightness, convertibleProductIds } } = product;
  if (lowPower) add('POWER_SWITCH', product);
  if (timeSet) add('BUTTON_SETTING_TIME', product);
  if (backgroundBrightness) add('BUTTON_SETTING_BACKGROUND_BRIGHTNESS', product);
  if (timeSet && backgroundBrightness) add('BUTTON_SETTING_D8', product);
  if (convertibleProductIds?.length) add('BUTTON_SETTING_SWITCH', product);
  addOnce(hasLoad(product) ? 'BUTTON_SETTING_LOAD' : 'BUTTON_SETTING', productId, companyId);
}

/** All gateways share one list of companies. */
function addGateway({ productId, companyId, attributes: { gatewayType } }: ProductInfo): void {
  AppGlobals.GATE_WAY_LAN_CID.push(companyId);
  if (gatewayType === 'lan') AppGlobals.GATE_WAY_LAN_PID.push(productId);
  if (gatewayType === 'homekit') AppGlobals.GATE_WAY_DOMIRA_PID.push(productId);
  if (gatewayType === 'wifi') AppGlobals.GATE_WAY_WIFI_PID.push(productId);
}

function loopList(loops: string[]): ProductList | undefined {
  const has = (...kinds: string[]) => kinds.every(kind => loops.includes(kind));
  if (has('RGB2')) return 'LOOP_RGB2';
  if (has('RGB', 'ColorTemperature', 'RGBAndColorTemperature')) return 'LOOP_HSL_CTL';
  if (has('RGB')) return 'LOOP_RGB';
  return has('ColorTemperature') ? 'LOOP_CTL' : undefined;
}

function addLight(product: ProductInfo): void {
  const { convertibleProductIds, light } = product.attributes;
  if (convertibleProductIds?.length) add('PWM5', product);
  const loop = loopList(light?.loops ?? []);
  if (loop) add(loop, product);
}

function addByKind(product: ProductInfo): void {
  switch (Number(product.deviceType)) {
    case AppGlobals.APPEARANCE_GENERIC_SENSOR: return addSensor(product);
    case AppGlobals.APPEARANCE_MOTORIZED_SWITCH: return addSwitch(product);
    case AppGlobals.APPEARANCE_NETWORK_DEVICE: return addGateway(product);
    case AppGlobals.APPEARANCE_MOTORIZED_CURTAINS:
      return add(product.attributes.curtainType === 'openingAndClosing' ? 'CURTAIN1' : 'CURTAIN2', product);
    case AppGlobals.APPEARANCE_GENERIC_LIGHT_SOURCE: return addLight(product);
  }
}

const buttonLists: Record<number, ProductList | undefined> = {
  1: 'BUTTON1_SETTING',
  2: 'BUTTON2_SETTING',
  3: 'BUTTON3_SETTING',
  4: 'BUTTON4_SETTING',
  6: 'BUTTON6_SETTING',
  8: 'BUTTON8_SETTING',
  10: 'BUTTON10_SETTING',
};

let isRepaired = false;

/** Sorts the stored catalogue into the product lists that decide which settings screens offer. */
export function getPid(): void {
  for (const name of rebuiltLists) {
    AppGlobals[`${name}_PID`] = [];
    AppGlobals[`${name}_CID`] = [];
  }
  AppGlobals.GATE_WAY_LAN_PID = [];
  AppGlobals.GATE_WAY_DOMIRA_PID = [];
  AppGlobals.GATE_WAY_DOMIRA_CID = [];

  const products = readJson('apperance') ?? [];
  const complete = products.filter(isComplete);
  for (const product of complete) {
    const { switches = 0, maxPower = 0 } = product.attributes;
    addByKind(product);
    const buttons = buttonLists[switches];
    if (buttons) add(buttons, product);
    if (maxPower > 0) add('CURRENT_SWITCH', product);
  }

  // A catalogue stored by an older app may lack fields, so it is requested again, once. Entries that are incomplete on the server are left out.
  if (complete.length < products.length && !isRepaired) {
    isRepaired = true;
    events.emit('catalogue_wanted', 1);
  }
}
