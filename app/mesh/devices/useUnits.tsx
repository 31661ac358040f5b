import { createContext, useContext, useLayoutEffect, useMemo, useState, useSyncExternalStore, type ReactNode } from 'react';
import { observable } from '../../core/observable';
import { keepSame } from '../../core/same';
import { watchUnits } from './units';

const Watch = createContext(watchUnits);

/** What `read` makes of the units for this row. The component is drawn again when that changes, and not for any other unit. */
export function useUnits<Row, Shown extends object>(read: (row: Row) => Shown, row: Row): Shown {
  const shown = useMemo(() => {
    let last: Shown | undefined;
    return () => (last = keepSame(last, read(row)));
  }, [read, row]);
  return useSyncExternalStore(useContext(Watch), shown, shown);
}

/** What lies in it follows the units only `when` somebody sees it, and catches up at once when it comes to the front. */
export function FollowUnits({ when, children }: { when: boolean; children: ReactNode }) {
  const [changes] = useState(() => observable(0));
  useLayoutEffect(() => {
    if (!when) return undefined;
    const pass = () => changes.set(changes.get() + 1);
    pass();
    return watchUnits(pass);
  }, [changes, when]);
  return <Watch value={changes.watch}>{children}</Watch>;
}
