import { createNavigationContainerRef, type ParamListBase } from '@react-navigation/native';
import type { RouteName } from './routes';

/** The stack of screens. Usable once it has been mounted. */
export const navigation = createNavigationContainerRef<ParamListBase>();

/** True as soon as the page has been opened, even if it isn't rendered yet and its `focused` hasn't been called. */
export const isInFront = (name: RouteName): boolean => navigation.isReady() && navigation.getCurrentRoute()?.name === name;
