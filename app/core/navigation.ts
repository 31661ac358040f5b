import { createNavigationContainerRef, type ParamListBase } from '@react-navigation/native';
import type { RouteName } from './routes';

/** The stack of screens, once it is drawn. */
export const navigation = createNavigationContainerRef<ParamListBase>();

/** A page is in front as soon as it has been opened, though it may not be drawn yet, nor have heard of it. */
export const isInFront = (name: RouteName): boolean => navigation.isReady() && navigation.getCurrentRoute()?.name === name;
