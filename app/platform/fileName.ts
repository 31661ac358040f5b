/** Folders take names of 255 bytes, and a character has up to four. */
const LONGEST = 60;

/** What a person or a server calls something, as the name of a single file: it leads into no other folder. */
export function fileNameOf(title: string, extension: string): string {
  const safe = title.replace(/[\\/:*?"<>|\p{Cc}]/gu, '_').replace(/^[\s.]+/, '');
  return `${[...safe].slice(0, LONGEST).join('').trimEnd() || '_'}.${extension}`;
}

/** Made for the person, and no longer the app's own. */
export interface FileForPerson {
  title: string;
  extension: string;
  type: string;
  content: Uint8Array<ArrayBuffer>;
}
