/** Browsers render these elements themselves. With the toolkit each would be one more component, and a lamp's tile has twenty. */
export const Svg = 'svg';
export const Defs = 'defs';
export const LinearGradient = 'linearGradient';
export const Path = 'path';
export const Rect = 'rect';
export const Stop = 'stop';
