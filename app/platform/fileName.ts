/** Folders take names of 255 bytes, and a character has up to four. */
const LONGEST = 60;

/** Turns a title by a user or a server into the name of a single file, which can't lead into another folder. */
export function fileNameOf(title: string, extension: string): string {
  const safe = title.replace(/[\\/:*?"<>|\p{Cc}]/gu, '_').replace(/^[\s.]+/, '');
  return `${[...safe].slice(0, LONGEST).join('').trimEnd() || '_'}.${extension}`;
}

/** A file that the app creates for the user, not for itself. */
export interface UserFile {
  title: string;
  extension: string;
  type: string;
  content: Uint8Array<ArrayBuffer>;
}
