/** Requests and settings for wall switches and touch panels. Their answers arrive as app events. */
export * as SwitchUtil from './operations';
