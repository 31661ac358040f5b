const isRecord = (entry: unknown): boolean => typeof entry === 'object' && entry !== null;

/** Removes nulls from lists of records, and from lists of nulls alone, as readers expect records. Lists of plain values keep theirs. */
const withoutHoles = (_: string, value: unknown): unknown => {
  if (!Array.isArray(value) || !value.includes(null)) return value;
  return value.some(isRecord) || value.every(entry => entry === null) ? value.filter(isRecord) : value;
};

/** Checked first, as looking at every value makes parsing many times slower, and hardly any text has such a null. */
const mayHaveHole = /[[,]\s*null\s*[,\]]/;

/** For texts from outside the app. Throws like `JSON.parse`. */
export const parseJson = <Document>(text: string): Document => JSON.parse(text, mayHaveHole.test(text) ? withoutHoles : undefined) as Document;
