import { createContext, useContext, useLayoutEffect, useState, useSyncExternalStore, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { feedback } from './feedback';
import { BusyMask, Toast, WaitingSign } from './FeedbackView';
import { Inert } from './Inert';

interface Layer {
  id: number;
  content: ReactNode;
}

let layers: readonly Layer[] = [];
let lastId = 0;
const watchers = new Set<() => void>();

function notify(): void {
  for (const watcher of [...watchers]) watcher();
}

function watch(watcher: () => void): () => void {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

const HasHost = createContext(false);

/** False while the page slides in: a dialog that opens then would cover the previous page. */
export const HasArrived = createContext(true);

/**
 * Renders its children above all screens, but below the busy overlay and the toasts. React contexts around `Overlay` don't reach
 * them. Without a host, as in the test of a single view, they are rendered in place.
 */
export function Overlay({ children }: { children: ReactNode }): ReactNode {
  const isHosted = useContext(HasHost);
  const hasArrived = useContext(HasArrived);
  const [id] = useState(() => ++lastId);

  useLayoutEffect(() => {
    if (!isHosted || !hasArrived) return;
    const layer = { id, content: children };
    layers = layers.some(other => other.id === id) ? layers.map(other => (other.id === id ? layer : other)) : [...layers, layer];
    notify();
  }, [id, isHosted, hasArrived, children]);

  useLayoutEffect(() => () => {
    layers = layers.filter(layer => layer.id !== id);
    notify();
  }, [id]);

  return isHosted ? null : children;
}

/** The screens, and from bottom to top what lies over them: dialogs, the busy overlay, the toast. */
export function OverlayHost({ children }: { children: ReactNode }) {
  const shown = useSyncExternalStore(watch, () => layers);
  const { busy, toast, isWaiting } = useSyncExternalStore(feedback.watch, feedback.get);

  return (
    <View style={styles.host}>
      <Inert when={busy !== undefined} style={StyleSheet.absoluteFill}>
        <HasHost value>
          <Inert when={shown.length > 0} style={StyleSheet.absoluteFill}>{children}</Inert>
          {shown.map(({ id, content }, index) => (
            <Inert key={id} when={index < shown.length - 1} style={StyleSheet.absoluteFill}>{content}</Inert>
          ))}
        </HasHost>
      </Inert>
      {busy !== undefined && <BusyMask text={busy} />}
      {isWaiting && busy === undefined && !toast && <WaitingSign />}
      {toast && <Toast key={toast.id} text={toast.text} />}
    </View>
  );
}

const styles = StyleSheet.create({
  host: { flex: 1 },
});
