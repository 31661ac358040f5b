const endings: (() => Promise<unknown>)[] = [];

/** Runs in reverse order: a phone ends before the installation that it is connected to. */
export const atTheEnd = (end: () => Promise<unknown>) => void endings.unshift(end);

export async function leave(): Promise<void> {
  for (const end of endings.splice(0)) await end();
}
