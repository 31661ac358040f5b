import { events } from './events';
import { Screen, type Navigator } from './Screen';

class Page extends Screen<object> {
  state = {};
  readonly steps: string[] = [];

  use(name: string): void {
    this.on('tab', tab => this.steps.push(`${name} hears ${tab}`));
    this.after(name, 1000, () => this.steps.push(`${name} is due`));
    this.endWith(() => this.steps.push(`${name} ends`));
  }
}

test('listeners and timers end with the screen, also those that a late answer brings', () => {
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
