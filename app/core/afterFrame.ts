/** Runs the step after the next frame has been shown. Returns a function that cancels it. */
export function afterFrame(step: () => void): () => void {
  let rest: ReturnType<typeof setTimeout> | undefined;
  const frame = requestAnimationFrame(() => {
    rest = setTimeout(step);
  });
  return () => {
    cancelAnimationFrame(frame);
    clearTimeout(rest);
  };
}
