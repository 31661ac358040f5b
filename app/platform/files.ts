import { Directory, Paths } from 'expo-file-system';

/** The phone's files, by "file://" addresses. */
export const files = {
  /** The app's own documents folder, without a trailing "/". */
  get documents(): string {
    return Paths.document.uri.replace(/\/$/, '');
  },

  /** What lies in a folder; nothing when there is no such folder, or none that the app may read. */
  names(folder: string): string[] {
    try {
      return new Directory(folder).list().map(({ name }) => name);
    } catch {
      return [];
    }
  },
};
