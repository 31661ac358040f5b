import { AppStackNavigator } from './AppStackNavigator';
import { toastLong } from './feedback';
import { MessageCatalog } from './MessageCatalog';

/** The phone has no room left. */
export const tellOfRefusedWrite = (): void => toastLong(MessageCatalog.t('storage_full'));

export function App() {
  return <AppStackNavigator />;
}
