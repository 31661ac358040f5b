const endings: (() => Promise<unknown>)[] = [];

/** What came last goes first: a phone before what it is connected to. */
export const atTheEnd = (end: () => Promise<unknown>) => void endings.unshift(end);

export async function leave(): Promise<void> {
  for (const end of endings.splice(0)) await end();
}
