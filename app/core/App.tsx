import { AppStackNavigator } from './AppStackNavigator';

export function App() {
  return <AppStackNavigator />;
}
