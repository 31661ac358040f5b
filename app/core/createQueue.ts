/** Runs steps one after another. Each caller gets the result of its own step; a failed step doesn't stop the next ones. */
export function createQueue(): <Result>(step: () => Promise<Result>) => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve();
  return step => {
    const own = last.then(step);
    last = own.catch(() => {});
    return own;
  };
}
