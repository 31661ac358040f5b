import { registerRootComponent } from 'expo';
import { useEffect, useState, type ComponentType } from 'react';
import { loadSharedCodeLater } from '../platform/sharedCode';
import { store } from '../platform/store';
import { ConfigStore } from './ConfigStore';
import { logError } from './log';
import { languageLocale, MessageCatalog } from './MessageCatalog';

/** Everything else reads the store and the texts while it loads, so these come first. */
async function loadApp(): Promise<ComponentType> {
  let refused = () => {};
  let isStoreOpen = true;
  await ConfigStore.open(store, () => refused()).catch(error => {
    logError('store', error);
    isStoreOpen = false;
  });

  MessageCatalog.locale = languageLocale(ConfigStore.getValue('language')) ?? MessageCatalog.locale;
  await MessageCatalog.load(MessageCatalog.locale).catch(error => logError('messages', error));

  loadSharedCodeLater();
  const { App, tellOfRefusedWrite } = require('./App') as typeof import('./App');
  refused = tellOfRefusedWrite;
  // The app runs all the same, but forgets everything when it closes.
  if (!isStoreOpen) tellOfRefusedWrite();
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
