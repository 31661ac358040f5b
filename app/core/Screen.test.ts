import { events } from './events';
import { Screen, type Navigator } from './Screen';

class Page extends Screen<object> {
  state = {};
  readonly steps: string[] = [];

  use(name: string): void {
    this.on('tab', tab => this.steps.push(`${name} hears ${tab}`));
    this.after(name, 1000, () => this.steps.push(`${name} is due`));
    this.addCleanup(() => this.steps.push(`${name} ends`));
  }
}

test('listeners and timers end with the screen, including those added after it was closed', () => {
  jest.useFakeTimers();
  const page = new Page({}, {} as Navigator);
  page.mount();
  page.use('early');
  events.emit('tab', 1);
  page.unmount();
  page.use('late');
  events.emit('tab', 2);
  jest.runAllTimers();
  expect(page.steps).toEqual(['early hears 1', 'early ends', 'late ends']);

  page.mount();
  page.use('again');
  jest.runAllTimers();
  expect(page.steps.slice(3)).toEqual(['again is due']);
  page.unmount();
  jest.useRealTimers();
});

test('a page closes once when what it shows is deleted, but waits for the page above it', () => {
  const pop = jest.fn();
  const open = () => {
    const page = new Page({}, { pop } as unknown as Navigator);
    page.mount();
    page.focus();
    return page;
  };
  const front = open();
  for (let told = 0; told < 2; told++) front.closeAsDeleted();
  expect(pop).toHaveBeenCalledTimes(1);
  const below = open();
  below.closeWithDevice('AA:BB:CC:00:00:01');
  below.blur();
  for (const address of ['AA:BB:CC:00:00:02', 'AA:BB:CC:00:00:01']) events.emit('delete_device', address);
  expect(pop).toHaveBeenCalledTimes(1);
  below.focus();
  expect(pop).toHaveBeenCalledTimes(2);
});
