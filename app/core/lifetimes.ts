/**
 * What the app learns while it runs holds for one home, or only for the mesh that it is in. It is declared so
 * where it is kept, and begins anew when the person leaves: nobody puts fields back one by one.
 */
type Place = 'home' | 'mesh';

const endings: Record<Place, Set<() => void>> = { home: new Set(), mesh: new Set() };

/** For what does not end by itself, such as a step that waits. Answers a function that ends the subscription. */
export function atEndOf(place: Place, step: () => void): () => void {
  endings[place].add(step);
  return () => void endings[place].delete(step);
}

const lasting = (place: Place) => <Fields extends object, Rest extends object>(fields: () => Fields, rest: Rest): Fields & Rest => {
  const whole = Object.assign(rest, fields());
  atEndOf(place, () => void Object.assign(whole, fields()));
  return whole;
};

/** The object `rest` with fields that every home begins with. */
export const perHome = lasting('home');

/** The object `rest` with fields that every mesh begins with. */
export const perMesh = lasting('mesh');

export function forgetMesh(): void {
  for (const end of [...endings.mesh]) end();
}

/** With its meshes. */
export function forgetHome(): void {
  for (const end of [...endings.home]) end();
  forgetMesh();
}
