import { createContext, useContext, useLayoutEffect, useMemo, useState, useSyncExternalStore, type ReactNode } from 'react';
import { afterFrame } from '../../core/afterFrame';
import { observable } from '../../core/observable';
import { keepSame } from '../../core/same';
import { unitChanges, unitsNow, watchUnits } from './units';

const Watch = createContext(watchUnits);

/** Returns `read(row)`. The component re-renders only when that result changes, not for other units. */
export function useUnits<Row, Shown extends object>(read: (row: Row) => Shown, row: Row): Shown {
  return useShown(useContext(Watch), read, row);
}

/** For summaries of hundreds of units: updates at most once per frame, so that the unit being touched renders first. */
export function useManyUnits<Row, Shown extends object>(read: (row: Row) => Shown, row: Row): Shown {
  const watch = useContext(Watch);
  return useShown(useMemo(() => onceAFrame(watch), [watch]), read, row);
}

function useShown<Row, Shown extends object>(watch: typeof watchUnits, read: (row: Row) => Shown, row: Row): Shown {
  const shown = useMemo(() => {
    let last: Shown | undefined;
    let units: unknown;
    let changes = -1;
    // React calls this several times per change.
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

/** Its children follow the units only while `when` is true, and catch up as soon as it becomes true. */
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
