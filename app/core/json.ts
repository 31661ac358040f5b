const isRecord = (entry: unknown): boolean => typeof entry === 'object' && entry !== null;

/** A list of records may come with holes; whoever goes through it expects records only. Lists of plain values keep theirs. */
const withoutHoles = (_: string, value: unknown): unknown =>
  (Array.isArray(value) && value.includes(null) && value.some(isRecord) ? value.filter(isRecord) : value);

/** For texts from outside the app. Throws like `JSON.parse`. */
export const parseJson = <Document>(text: string): Document => JSON.parse(text, withoutHoles) as Document;
