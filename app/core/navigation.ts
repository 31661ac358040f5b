import { createNavigationContainerRef } from '@react-navigation/native';

/** The stack of screens, once it is drawn. */
export const navigation = createNavigationContainerRef();
