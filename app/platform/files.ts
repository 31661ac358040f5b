import { Directory, File, Paths } from 'expo-file-system';
import { shareAsync } from 'expo-sharing';
import { fileNameOf, type UserFile } from './fileName';
import { isAndroid } from './os';
import { type Progress, progressReports } from './progress';

const PUBLIC_DOWNLOADS = 'file:///storage/emulated/0/Download';

/** The phone's files, by "file://" addresses. */
export const files = {
  /** The app's own documents folder, without a trailing "/". */
  get documents(): string {
    return Paths.document.uri.replace(/\/$/, '');
  },

  /** Names of what is in a folder; empty if the folder doesn't exist or the app may not read it. */
  names(folder: string): string[] {
    try {
      return new Directory(folder).list().map(({ name }) => name);
    } catch {
      return [];
    }
  },

  async exists(path: string): Promise<boolean> {
    return new File(path).exists;
  },

  read(path: string): Promise<Uint8Array> {
    return new File(path).bytes();
  },

  /** Replaces the file by a download. Rejects if the response is an error, empty or incomplete; the file then stays as it was. */
  async download(url: string, path: string, onProgress?: Progress): Promise<void> {
    const report = progressReports(onProgress);
    const part = new File(`${path}.part`);
    part.parentDirectory.create({ intermediates: true, idempotent: true });
    try {
      await File.downloadFileAsync(url, part, { idempotent: true, onProgress: ({ bytesWritten, totalBytes }) => report(bytesWritten, totalBytes) });
      if (!part.size) throw new Error(`${url} is empty`);
      await part.move(new File(path), { overwrite: true });
    } catch (error) {
      if (part.exists) part.delete();
      throw error;
    }
  },

  /** Saves the file where the user looks for it, replaces one of the same name, and offers to share it. */
  async saveForUser({ title, extension, type, content }: UserFile): Promise<void> {
    const folder = isAndroid ? new Directory(PUBLIC_DOWNLOADS) : Paths.document;
    if (!folder.exists) folder.create({ intermediates: true });
    const name = fileNameOf(title, extension);
    const file = new File(folder, name);
    // Outside the app's own folders only a file that is there may be written.
    if (!file.exists) folder.createFile(name, type);
    file.write(content);
    shareAsync(file.uri, { mimeType: type }).catch(() => {});
  },
};
