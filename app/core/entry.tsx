import { registerRootComponent } from 'expo';
import { useEffect, useState, type ComponentType } from 'react';
import { loadSharedCodeLater } from '../platform/sharedCode';
import { store } from '../platform/store';
import { ConfigStore } from './ConfigStore';

loadSharedCodeLater();

/** Everything else reads the store while it loads, so the store opens first. */
async function loadApp(): Promise<ComponentType> {
  let refused = () => {};
  await ConfigStore.open(store, () => refused());
  const { App, tellOfRefusedWrite } = require('./App') as typeof import('./App');
  refused = tellOfRefusedWrite;
  return App;
}

function Root() {
  const [App, setApp] = useState<ComponentType>();
  useEffect(() => {
    void loadApp().then(Loaded => setApp(() => Loaded));
  }, []);
  return App ? <App /> : null;
}

registerRootComponent(Root);
