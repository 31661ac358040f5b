import { Dimensions, PixelRatio } from 'react-native';
import { isIos } from '../platform/os';
import { applyPhoneFrame } from '../platform/phoneFrame';

applyPhoneFrame();

/** The window as it stood when the app started. */
export const { width: screenW, height: screenH } = Dimensions.get('window');
export const pixelRatio = PixelRatio.get();
export const DEFAULT_DENSITY = 2;
const fontScale = PixelRatio.getFontScale();

const width = Math.min(screenW, screenH);
const height = Math.max(screenW, screenH);

/** Sizes in portrait orientation, however the phone was held at the start. */
export const AppSizes = {
  screen: {
    width,
    height,
    widthHalf: width * 0.5,
    widthThird: width * 0.333,
    widthTwoThirds: width * 0.666,
    widthQuarter: width * 0.25,
    widthThreeQuarters: width * 0.75,
  },
};

// Measures of a design that was drawn for 375 × 667.

export const scaleSize = (size: number) => (size * screenW) / 375;
export const scaleHeight = (size: number) => (size * screenH) / 667;
export const scaleSizeW = (size: number) => Math.floor(scaleSize(size) / pixelRatio) + 1;
export const scaleSizeH = (size: number) => Math.floor(scaleHeight(size) / pixelRatio) + 1;

export const setSpText = (size: number) => size;
export const setSpText2 = (size: number) =>
  ((Math.floor(size * Math.min(screenW / 187.5, screenH / 333.5)) + 1) / DEFAULT_DENSITY) * fontScale;

export const isIphoneX = () => isIos && width === 375 && height === 812;

/** Returns `iphoneX` on such a phone, `iphone` on other iPhones, and elsewhere `other`, or `iphone` without it. */
export function ifIphoneX<Style>(iphoneX: Style, iphone: Style | object = {}, other?: Style): Style | object {
  if (isIphoneX()) return iphoneX;
  return isIos ? iphone : other ?? iphone;
}
