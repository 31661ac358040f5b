import { emitter } from './emitter';

test('a listener that throws or removes another one doesn\'t stop the remaining listeners', () => {
  const failure = jest.spyOn(console, 'error').mockImplementation();
  const { on, emit } = emitter<{ count: number }>('test');
  const heard: string[] = [];
  on('count', () => { throw new Error('broken'); });
  on('count', count => {
    heard.push(`first ${count}`);
    endSecond();
  });
  const endSecond = on('count', count => heard.push(`second ${count}`));
  on('count', count => heard.push(`third ${count}`));
  emit('count', 1);
  emit('count', 2);
  expect(heard).toEqual(['first 1', 'third 1', 'first 2', 'third 2']);
  expect(failure).toHaveBeenCalledTimes(2);
  failure.mockRestore();
});
