import type { Position } from './position';

const TIMEOUT_MS = 5000;
const options: PositionOptions = { enableHighAccuracy: false, timeout: TIMEOUT_MS, maximumAge: 10_000 };

export const position = {
  read(): Promise<Position | undefined> {
    return new Promise(resolve => {
      if (!navigator.geolocation) return resolve(undefined);
      // The browser's own timeout starts only after the user has answered its question.
      setTimeout(() => resolve(undefined), TIMEOUT_MS);
      navigator.geolocation.getCurrentPosition(
        ({ coords: { longitude, latitude } }) => resolve({ longitude, latitude }),
        () => resolve(undefined),
        options,
      );
    });
  },
};
