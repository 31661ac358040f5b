import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { lazy, Suspense, type ComponentType } from 'react';
import { routes } from './routes';

const Stack = createStackNavigator();

const onDemand = (load: () => Promise<{ default: ComponentType }>): ComponentType => {
  const Loaded = lazy(load);
  return function Route() {
    return (
      <Suspense fallback={null}>
        <Loaded />
      </Suspense>
    );
  };
};

const screens = Object.entries(routes).map(([name, load]) => [name, onDemand(load)] as const);

export function AppStackNavigator() {
  return (
    <NavigationContainer documentTitle={{ enabled: false }}>
      <Stack.Navigator initialRouteName="Welcome" screenOptions={{ headerShown: false, gestureEnabled: false }}>
        {screens.map(([name, component]) => (
          <Stack.Screen key={name} name={name} component={component} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  );
}
