/** A browser draws these by itself. Through the toolkit each is a component more, and a tile of a lamp has twenty. */
export const Svg = 'svg';
export const Defs = 'defs';
export const LinearGradient = 'linearGradient';
export const Path = 'path';
export const Rect = 'rect';
export const Stop = 'stop';
