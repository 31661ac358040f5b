import { BackHandler } from 'react-native';

/**
 * The phone's back key. The handler that was added last is asked first; one that answers true has dealt with it.
 * Returns a function that removes the handler.
 */
export function onBackKey(handler: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}

/** Leaves the app, as the back key does on its first screen. */
export function leaveApp(): void {
  BackHandler.exitApp();
}

export function exitApp(): void {
  BackHandler.exitApp();
}
