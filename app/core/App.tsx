import { AppStackNavigator } from './AppStackNavigator';
import { toastLong } from './feedback';
import { MessageCatalog } from './MessageCatalog';

/** Tells the user that the phone has no free storage left. */
export const tellOfRefusedWrite = (): void => toastLong(MessageCatalog.t('storage_full'));

export function App() {
  return <AppStackNavigator />;
}
