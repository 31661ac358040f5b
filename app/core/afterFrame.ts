/** Runs the step when the picture that is under way has been shown. Answers a function that calls it off. */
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
