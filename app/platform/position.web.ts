import type { Position } from './position';

const options: PositionOptions = { enableHighAccuracy: false, timeout: 5000, maximumAge: 10_000 };

export const position = {
  read(): Promise<Position | undefined> {
    return new Promise(resolve => {
      if (!navigator.geolocation) return resolve(undefined);
      navigator.geolocation.getCurrentPosition(
        ({ coords: { longitude, latitude } }) => resolve({ longitude, latitude }),
        () => resolve(undefined),
        options,
      );
    });
  },
};
