import { PermissionsAndroid, Platform, type Permission } from 'react-native';

const STORAGE = ['android.permission.READ_EXTERNAL_STORAGE', 'android.permission.WRITE_EXTERNAL_STORAGE'];

/** Version of the Android system interface; 0 on other systems. */
export const systemVersion = Platform.OS === 'android' ? Platform.Version : 0;

/** Asks for all at once and tells which are granted. */
export async function requestPermissions(names: readonly string[]): Promise<Set<string>> {
  if (Platform.OS !== 'android') return new Set();
  // From Android 13 on an app reaches its own files and chosen pictures without asking, and the question is refused unseen.
  const isFree = (name: string) => systemVersion >= 33 && STORAGE.includes(name);
  const answers = await PermissionsAndroid.requestMultiple(names.filter(name => !isFree(name)) as Permission[]);
  return new Set(names.filter(name => isFree(name) || answers[name as Permission] === PermissionsAndroid.RESULTS.GRANTED));
}
