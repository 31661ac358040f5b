/** A browser has no folders. */
export const files = {
  documents: 'file:///documents',

  names(_folder: string): string[] {
    return [];
  },
};
