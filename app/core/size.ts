import { Dimensions } from 'react-native';

const window = Dimensions.get('window');
const width = Math.min(window.width, window.height);
const height = Math.max(window.width, window.height);

/** The upright phone, as it was when the app started. */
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
