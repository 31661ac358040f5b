import { Platform } from 'react-native';
import { settings } from '../core/settings';

/** A browser stands in for the phone that the settings name. */
export const OS: 'android' | 'ios' = Platform.OS === 'web' ? settings.platform : (Platform.OS as 'android' | 'ios');
export const isIos = OS === 'ios';
export const isAndroid = OS === 'android';
