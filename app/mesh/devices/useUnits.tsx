import { createContext, useContext, useLayoutEffect, useMemo, useState, useSyncExternalStore, type ReactNode } from 'react';
import { afterFrame } from '../../core/afterFrame';
import { observable } from '../../core/observable';
import { keepSame } from '../../core/same';
import { unitChanges, unitsNow, watchUnits } from './units';

const Watch = createContext(watchUnits);

/** What `read` makes of the units for this row. The component is drawn again when that changes, and not for any other unit. */
export function useUnits<Row, Shown extends object>(read: (row: Row) => Shown, row: Row): Shown {
  return useShown(useContext(Watch), read, row);
}

/** For what sums up hundreds of units: it follows them once a frame, and lets the one that a finger has touched be drawn first. */
export function useManyUnits<Row, Shown extends object>(read: (row: Row) => Shown, row: Row): Shown {
  const watch = useContext(Watch);
  return useShown(useMemo(() => onceAFrame(watch), [watch]), read, row);
}

function useShown<Row, Shown extends object>(watch: typeof watchUnits, read: (row: Row) => Shown, row: Row): Shown {
  const shown = useMemo(() => {
    let last: Shown | undefined;
    let units: unknown;
    let changes = -1;
    // It is asked several times for each change.
    return () => {
      if (last && changes === unitChanges() && units === unitsNow()) return last;
      changes = unitChanges();
      units = unitsNow();
      return (last = keepSame(last, read(row)));
    };
  }, [read, row]);
  return useSyncExternalStore(watch, shown, shown);
}

const onceAFrame = (watch: typeof watchUnits): typeof watchUnits => pass => {
  let cancel: (() => void) | undefined;
  const end = watch(() => {
    cancel ??= afterFrame(() => {
      cancel = undefined;
      pass();
    });
  });
  return () => {
    end();
    cancel?.();
  };
};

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
