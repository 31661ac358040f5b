import 'react-native-gesture-handler/jestSetup';
import { useNavigation } from '@react-navigation/native';
import { act, configure, fireEvent, render, screen } from '@testing-library/react-native';
import { useEffect } from 'react';
import { Text } from 'react-native';
import { AppGlobals } from '../../../core/AppGlobals';
import { AppStackNavigator } from '../../../core/AppStackNavigator';
import { events } from '../../../core/events';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Main } from './Main';

// A page slides in in real time.
configure({ asyncUtilTimeout: 10_000 });

jest.mock('react-native-safe-area-context', () => require('react-native-safe-area-context/jest/mock').default);

let mockIsOffline = true;
const mockAccount = () => <Text>account</Text>;

jest.mock('../../../core/routes', () => ({
  ...jest.requireActual('../../../core/routes'),
  routes: {
    Welcome: async () => ({ default: MockStart }), Main: async () => require('./index'), Page1: async () => ({ default: () => null }),
    Page5: async () => {
      if (mockIsOffline) throw new Error('offline');
      return { default: mockAccount };
    },
  },
}));

function MockStart() {
  const { navigate } = useNavigation() as { navigate(route: string): void };
  useEffect(() => navigate('Main'), [navigate]);
  return null;
}

const open = () => {
  const main = new Main({}, { navigate: jest.fn(), push: jest.fn(), goBack: jest.fn(), pop: jest.fn(), popToTop: jest.fn() });
  main.mount();
  return main;
};
const titles = (main: Main) => main.visibleTabs().map(tab => MessageCatalog.t(tab.title));

let main: Main;
const heard: unknown[] = [];
const off = events.on('custom_tab_bar', tab => heard.push([tab, main.state.selectedTab]));
afterAll(off);
beforeEach(() => {
  main = open();
  heard.length = 0;
});
afterEach(() => {
  main.unmount();
  Object.assign(AppGlobals, { IS_THEME_IMAGE_LOCAL: true, IS_LIGHT_TAB_SHOW: true });
});

test('a theme can hide a tab only with the built-in pictures', () => {
  AppGlobals.IS_LIGHT_TAB_SHOW = false;
  expect(titles(main)).toEqual(['Home', 'Curtain', 'Sensor', 'Mine']);
  expect(main.visibleTabs()[1].number).toBe(3);
  AppGlobals.IS_THEME_IMAGE_LOCAL = false;
  expect(titles(main)).toEqual(['Home', 'Light', 'Curtain', 'Sensor', 'Mine']);
});

test('a pressed tab is announced before it is selected, one chosen elsewhere after', () => {
  main.press(2);
  events.emit('tab', '3' as unknown as number);
  events.emit('tab', 9);
  expect(heard).toEqual([[2, 'page1'], ['3', 'page3'], [9, 'page3']]);
  expect(main.state.opened).toEqual(['Page1', 'Page2', 'Page3']);
  main.unmount();
  events.emit('tab', 1);
  expect(main.state.selectedTab).toBe('page3');
});

test('"Mine" wears a badge while a firmware update waits', () => {
  const icon = () => main.visibleTabs()[4].icon;
  events.emit('is_ota', true);
  expect(icon()).toBe('TAB_NOR5_OTA');
  main.press(5);
  expect(icon()).toBe('TAB_PRE5_OTA');
  events.emit('is_ota', false);
  expect(icon()).toBe('TAB_PRE5');
});

test('a new language redraws the titles; an unknown one changes nothing', () => {
  const before = MessageCatalog.locale;
  act(() => events.emit('setLanguage', 3));
  expect([titles(main)[0], main.state.language]).toEqual(['首頁', 3]);
  events.emit('setLanguage', 7);
  expect([titles(main)[0], main.state.language]).toEqual(['首頁', 7]);
  events.emit('setLanguage', 2);
  MessageCatalog.locale = before;
});

test('a tab whose page does not come leads to the home tab, and is tried again when it is pressed again', async () => {
  const error = jest.spyOn(console, 'error').mockImplementation();
  render(<AppStackNavigator />);
  const press = async () => fireEvent.press(await screen.findByRole('tab', { name: 'Mine' }));
  await press();
  await screen.findByText('Operation failed');
  expect(screen.getByRole('tab', { name: 'Home', selected: true })).toBeTruthy();
  mockIsOffline = false;
  await press();
  await screen.findByText('account');
  error.mockRestore();
});
