/** What wall switches and touch panels are asked and told. Their answers arrive as app events. */
export * as SwitchUtil from './operations';
