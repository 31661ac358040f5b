/** Receives the progress in percent. */
export type Progress = (percent: number) => void;

const STEP = 5;

/** Reports the start and then every further five percent; nothing while the total length is unknown. */
export function progressReports(tell?: Progress): (done: number, total: number) => void {
  let next = 0;
  return (done, total) => {
    const percent = Math.min(100, Math.floor((100 * done) / total));
    if (!tell || total <= 0 || percent < next) return;
    next = percent + STEP;
    tell(percent);
  };
}
