/**
 * Run-time state belongs to one home, or only to one of its meshes. State that is declared with `perHome` or `perMesh` gets its
 * initial values back when the user leaves, so that nobody has to reset single fields.
 */
type Lifetime = 'home' | 'mesh';

const endings: Record<Lifetime, Set<() => void>> = { home: new Set(), mesh: new Set() };

/** For state that needs more than its initial values, such as a running timer. Returns a function that ends the subscription. */
export function atEndOf(lifetime: Lifetime, step: () => void): () => void {
  endings[lifetime].add(step);
  return () => void endings[lifetime].delete(step);
}

const lasting = (lifetime: Lifetime) => <Fields extends object, Rest extends object>(fields: () => Fields, rest: Rest): Fields & Rest => {
  const whole = Object.assign(rest, fields());
  atEndOf(lifetime, () => void Object.assign(whole, fields()));
  return whole;
};

/** Adds the fields to the object `rest`, and resets them when the user leaves the home. */
export const perHome = lasting('home');

/** Adds the fields to the object `rest`, and resets them when the user leaves the mesh. */
export const perMesh = lasting('mesh');

export function forgetMesh(): void {
  for (const end of [...endings.mesh]) end();
}

/** Also forgets the mesh. */
export function forgetHome(): void {
  for (const end of [...endings.home]) end();
  forgetMesh();
}
