import { AppGlobals } from '../../../core/AppGlobals';
import type { ProductInfo } from '../../../core/types/cloud';
import { can, catalogueTest } from './catalogueTest';

/** What a product can do, based on the function ids of its catalogue entry. */

const hasLevel = (product: ProductInfo) => can(product, AppGlobals.QX_PROFILE_FUNCTION_ID_LEVEL);
const hasTemperature = (product: ProductInfo) => can(product, AppGlobals.QX_PROFILE_FUNCTION_ID_CTL);
const hasWhiteChannel = (product: ProductInfo) => can(product, AppGlobals.QX_PROFILE_FUNCTION_ID_HSL1);
const hasColour = (product: ProductInfo) => can(product, AppGlobals.QX_PROFILE_FUNCTION_ID_HSL) || hasWhiteChannel(product);

export const isLevel = catalogueTest(hasLevel);
export const isTemp = catalogueTest(hasTemperature);
export const isHsl = catalogueTest(hasColour);
export const isRGBW = catalogueTest(hasWhiteChannel);
export const isRGBCW = catalogueTest(product => hasColour(product) && hasTemperature(product));
export const isOnlyCtl = catalogueTest(product => hasTemperature(product) && !hasColour(product));
export const isOnlyLevel = catalogueTest(product => hasLevel(product) && !hasTemperature(product) && !hasColour(product));
export const isLightMode = catalogueTest(product => can(product, AppGlobals.QX_PROFILE_FUNCTION_ID_THEME_MODE));
export const isMcu = catalogueTest(product => product.attributes?.MCU);
