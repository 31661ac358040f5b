import type { Navigator } from '../core/Screen';

/** For tests: a navigator that only records where it was sent. */
export function recordingNavigator(): Navigator & { visited: string[] } {
  const visited: string[] = [];
  return {
    visited,
    navigate: (route: string) => void visited.push(route),
    push: (route: string) => void visited.push(route),
    goBack: () => void visited.push('back'),
    pop: (count: number) => void visited.push(`back ${count}`),
    popToTop: () => void visited.push('top'),
  } as Navigator & { visited: string[] };
}
