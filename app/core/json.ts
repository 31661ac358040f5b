const isRecord = (entry: unknown): boolean => typeof entry === 'object' && entry !== null;

/** A list of records may come with holes, or with nothing else; whoever goes through it expects records only. Lists of plain values keep theirs. */
const withoutHoles = (_: string, value: unknown): unknown => {
  if (!Array.isArray(value) || !value.includes(null)) return value;
  return value.some(isRecord) || value.every(entry => entry === null) ? value.filter(isRecord) : value;
};

/** Visiting every value takes many times as long as parsing, and hardly any text has a hole. */
const mayHaveHole = /[[,]\s*null\s*[,\]]/;

/** For texts from outside the app. Throws like `JSON.parse`. */
export const parseJson = <Document>(text: string): Document => JSON.parse(text, mayHaveHole.test(text) ? withoutHoles : undefined) as Document;
