import { frame, u16 } from '../../core/frame';

/** What a unit stores as its part of a scene: a function id, and three numbers whose meaning depends on it. */
export const sceneState = frame([], { first: u16, second: u16, third: u16 });
