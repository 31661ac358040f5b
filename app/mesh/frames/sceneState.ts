import { frame, u16 } from '../../core/frame';

/** A unit's values in a scene: three numbers whose meaning depends on the function id. */
export const sceneState = frame([], { first: u16, second: u16, third: u16 });
