import { useWindowDimensions } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';
import { AppSizes } from '../core/size';

/** `SLIDER_WIDTH`, or less if the window is narrower than when the app started, as beside another app on a tablet. */
export const useSliderWidth = (): number => AppGlobals.SLIDER_WIDTH - Math.max(0, AppSizes.screen.width - useWindowDimensions().width);
