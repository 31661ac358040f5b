/** Makes steps wait for one another. Whoever starts one hears of its own end; one that fails keeps nobody waiting. */
export function oneByOne(): <Result>(step: () => Promise<Result>) => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve();
  return step => {
    const own = last.then(step);
    last = own.catch(() => {});
    return own;
  };
}
