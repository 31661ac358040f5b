import {
  Accuracy, getCurrentPositionAsync, getForegroundPermissionsAsync, getLastKnownPositionAsync, requestForegroundPermissionsAsync,
} from 'expo-location';
import { isIos } from './os';

/** Degrees. */
export interface Position {
  longitude: number;
  latitude: number;
}

const TIMEOUT_MS = 5000;
const MAX_AGE_MS = 10_000;

/** iOS asks the user at the first use; on Android the app asks together with its other permissions. */
const isAllowed = async () => (await (isIos ? requestForegroundPermissionsAsync() : getForegroundPermissionsAsync())).granted;

async function find(): Promise<Position | undefined> {
  if (!(await isAllowed())) return undefined;
  const found = (await getLastKnownPositionAsync({ maxAge: MAX_AGE_MS })) ?? (await getCurrentPositionAsync({ accuracy: Accuracy.Balanced }));
  return { longitude: found.coords.longitude, latitude: found.coords.latitude };
}

export const position = {
  /** The phone's approximate position; undefined if it isn't known within 5 s. */
  read(): Promise<Position | undefined> {
    return new Promise(resolve => {
      const timer = setTimeout(() => resolve(undefined), TIMEOUT_MS);
      void find().catch(() => undefined).then(found => {
        clearTimeout(timer);
        resolve(found);
      });
    });
  },
};
