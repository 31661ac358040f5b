import 'react-native-gesture-handler/jestSetup';
import { act, configure, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Animated, Text } from 'react-native';
import { AppStackNavigator, slideOver } from './AppStackNavigator';
import { AppGlobals } from './AppGlobals';
import { events } from './events';
import { hideToast } from './feedback';
import { HomeChange } from './HomeChange';
import { drawHomeAhead } from './loadHomeAhead';
import { Overlay } from './Overlay';
import { RouteView } from './RouteView';
import { Screen, screen as route, type Navigator, type ViewProps } from './Screen';

// A page slides away in real time, which takes a busy machine longer than the usual second.
configure({ asyncUtilTimeout: 10_000 });

const opened: string[] = [];

jest.mock('react-native-safe-area-context', () => require('react-native-safe-area-context/jest/mock').default);

jest.mock('./routes', () => {
  const load = (name: string) => async () => ({ default: mockScreen(name) });
  const [shown, missing] = [['Welcome', 'Main', 'Page1', 'Help', 'EditScene'], { AboutUs: () => Promise.reject(new Error('offline')), Firmware: () => new Promise(() => {}) }];
  return { ...jest.requireActual('./routes'), routes: { ...Object.fromEntries(shown.map(name => [name, load(name)])), ...missing } };
});

let navigation: Navigator;
let isDamaged = false;
let asks = false;

function mockScreen(name: string) {
  class Page extends Screen<object, { tag?: string }> {
    state = {};
    protected override mounted() {
      opened.push(`+${name}`);
    }
    protected override reopened() {
      opened.push(`${name} ${this.params.tag}`);
    }
    protected override unmounted() {
      opened.push(`-${name}`);
    }
  }
  return route(Page, function View({ screen: page }: ViewProps<Page>) {
    if (name === 'Main' && isDamaged) throw new Error('damaged');
    navigation = page.navigation;
    if (name === 'Main' && asks) return <Overlay><Text>Question</Text></Overlay>;
    return name === 'Page1' ? <RouteView name="Firmware" /> : <Text>{name}</Text>;
  });
}

beforeEach(() => opened.splice(0));

const open = async (name: 'Main' | 'Page1' | 'Help' | 'AboutUs' | 'Firmware' | 'Account' | 'EditScene', params?: object) => {
  act(() => navigation.navigate(name, params));
  await act(async () => {});
};

test('screens open over the start screen, which stays for good', async () => {
  render(<AppStackNavigator />);
  await waitFor(() => screen.getByText('Welcome'));
  await open('Main', { tag: 'Welcome' });
  const main = navigation;
  await open('Help');
  expect(opened.splice(0)).toEqual(['+Welcome', '+Main', '+Help']);

  await open('Main', { tag: 'Help' });
  await waitFor(() => expect(opened).toEqual(['Main Help', '-Help']));
  opened.length = 0;

  await open('Account');
  expect(opened).toEqual([]);

  const error = jest.spyOn(console, 'error').mockImplementation();
  await open('AboutUs');
  await waitFor(() => screen.getByText('Operation failed'));
  act(hideToast);
  error.mockRestore();
  expect(opened).toEqual([]);

  await open('Help');
  // A second tap, on another row, before the page has covered the list.
  act(() => main.navigate('Help', { tag: 'another' } as never));
  const help = navigation;
  act(() => help.goBack());
  // An answer that comes while the screen slides out.
  act(() => help.goBack());
  await open('Main', { tag: 'left alone' });
  await waitFor(() => expect(opened).toEqual(['+Help', '-Help', 'Main left alone']));
  opened.length = 0;

  act(() => navigation.popToTop());
  await waitFor(() => expect(opened).toEqual(['-Main']));
});

test('opening a home closes the screens that led to it', async () => {
  render(<AppStackNavigator />);
  await waitFor(() => screen.getByText('Welcome'));
  await open('Help');
  await open('EditScene');
  opened.length = 0;
  await open('Main');
  await waitFor(() => expect(opened.sort()).toEqual(['+Main', '-EditScene', '-Help']));
  opened.length = 0;
  await open('EditScene');
  act(() => navigation.goBack());
  await waitFor(() => expect(opened).toEqual(['+EditScene', '-EditScene']));
  act(() => navigation.popToTop());
  await waitFor(() => expect(opened).toHaveLength(3));
});

test('the pages of a home close when the user switches to another home, even below other pages', async () => {
  render(<AppStackNavigator />);
  await waitFor(() => screen.getByText('Welcome'));
  await open('Main');
  await open('EditScene');
  await open('Help');
  opened.length = 0;
  act(() => events.emit('create', HomeChange.SCENES));
  AppGlobals.UUID = 'hillcrest';
  act(() => events.emit('create', HomeChange.SWITCHED));
  await waitFor(() => expect(opened).toEqual(['-EditScene']));
  act(() => navigation.popToTop());
  await waitFor(() => expect(opened).toHaveLength(3));
});

test.each([false, true])('the home is rendered behind the start screen and mounts when it is opened (first render fails: %s)', async isFirstDamaged => {
  const error = jest.spyOn(console, 'error').mockImplementation();
  render(<AppStackNavigator />);
  await waitFor(() => screen.getByText('Welcome'));
  const start = navigation;
  const page = new (class extends Screen<object> { state = {}; })({}, start);
  page.focus();
  isDamaged = isFirstDamaged;
  drawHomeAhead(page);
  await waitFor(() => (isFirstDamaged ? expect(error).toHaveBeenCalled() : screen.getByText('Main', { includeHiddenElements: true })));
  expect(opened.splice(0)).toEqual(['+Welcome']);

  isDamaged = false;
  act(() => start.navigate('Main', { tag: 'Welcome' }));
  await waitFor(() => screen.getByText('Main'));
  expect(opened.splice(0)).toEqual(['+Main']);
  act(() => navigation.goBack());
  await waitFor(() => expect(opened.splice(0)).toEqual(['-Main']));
  act(hideToast);
  error.mockRestore();
});

test.each([false, true])('a page shows its question only after it has slid in (rendered ahead: %s)', async isAhead => {
  asks = true;
  render(<AppStackNavigator />);
  await waitFor(() => screen.getByText('Welcome'));
  const start = navigation;
  const page = new (class extends Screen<object> { state = {}; })({}, start);
  page.focus();
  if (isAhead) drawHomeAhead(page);
  await act(() => new Promise(resolve => setTimeout(resolve, 600)));
  act(() => start.navigate('Main'));
  await act(async () => {});
  expect(screen.queryByText('Question')).toBeNull();
  await waitFor(() => screen.getByText('Question'));
  asks = false;
  act(() => start.popToTop());
  await waitFor(() => expect(screen.queryByText('Question')).toBeNull());
});

test('a screen whose code doesn\'t load has a back button', async () => {
  render(<AppStackNavigator />);
  await waitFor(() => screen.getByText('Welcome'));
  // A part of a page, such as a tab, has no back button of its own.
  await open('Page1');
  await act(() => new Promise(resolve => setTimeout(resolve, 800)));
  expect([screen.queryAllByLabelText(AppGlobals.LOADING_TIPS[0]).length, screen.queryByRole('button', { name: 'Back' })]).toEqual([1, null]);
  await open('Firmware');
  fireEvent.press(await screen.findByRole('button', { name: 'Back' }));
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Back' })).toBeNull());
});

test('a screen slides in from the right and pushes the previous one out to the left', () => {
  const at = (progress: number, next: number | undefined) => {
    const value = (number: number) => ({ progress: new Animated.Value(number) as never });
    const { cardStyle } = slideOver({
      current: value(progress), next: next === undefined ? undefined : value(next), layouts: { screen: { width: 400, height: 800 } },
    } as unknown as Parameters<typeof slideOver>[0]);
    const read = (animated: unknown) => (animated as { __getValue(): number }).__getValue();
    const { transform, opacity } = cardStyle as { transform: [{ translateX: unknown }]; opacity: unknown };
    return [read(transform[0].translateX), read(opacity)];
  };
  expect([at(0, undefined), at(0.01, undefined), at(1, 0), at(1, 1)]).toEqual([[400, 0], [396, 1], [0, 1], [-390, 1]]);
});
