import { AppStackNavigator } from './AppStackNavigator';
import { toastLong } from './feedback';
import { MessageCatalog } from './MessageCatalog';

/** The phone has no room left: what was changed is back at its old value. */
export const tellOfRefusedWrite = (): void => toastLong(MessageCatalog.t('toast29'));

export function App() {
  return <AppStackNavigator />;
}
