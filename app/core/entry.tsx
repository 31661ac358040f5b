import { registerRootComponent } from 'expo';
import { useEffect, useState, type ComponentType } from 'react';
import { store } from '../platform/store';
import { ConfigStore } from './ConfigStore';

/** Everything else reads the store while it loads, so the store opens first. */
async function loadApp(): Promise<ComponentType> {
  await ConfigStore.open(store, () => {
    void import('./feedback').then(async ({ toastLong }) => {
      const { MessageCatalog } = await import('./MessageCatalog');
      toastLong(MessageCatalog.t('toast29'));
    });
  });
  return (await import('./App')).App;
}

function Root() {
  const [App, setApp] = useState<ComponentType>();
  useEffect(() => {
    void loadApp().then(Loaded => setApp(() => Loaded));
  }, []);
  return App ? <App /> : null;
}

registerRootComponent(Root);
