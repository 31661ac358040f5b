import { PermissionsAndroid, Platform, type Permission } from 'react-native';

const STORAGE = ['android.permission.READ_EXTERNAL_STORAGE', 'android.permission.WRITE_EXTERNAL_STORAGE'];

/** Android's API level; 0 on other systems. */
export const systemVersion = Platform.OS === 'android' ? Platform.Version : 0;

/** Requests all permissions at once, and resolves with those that are granted. */
export async function requestPermissions(names: readonly string[]): Promise<Set<string>> {
  if (Platform.OS !== 'android') return new Set();
  // From Android 13 on the app's own files and picked pictures need no permission, and a request is denied without a dialog.
  const isFree = (name: string) => systemVersion >= 33 && STORAGE.includes(name);
  const answers = await PermissionsAndroid.requestMultiple(names.filter(name => !isFree(name)) as Permission[]);
  return new Set(names.filter(name => isFree(name) || answers[name as Permission] === PermissionsAndroid.RESULTS.GRANTED));
}
