// Each line adds one topic to the facade. The files before the blank line need neither the app's state nor React Native.
export * from './bytes';
export * from './levels';
export * from './partnerLamps';
export * from './addresses';
export * from './encodings';
export * from './colours';
export * from './sorting';

export * from './names';
export * from './random';
export * from './rhythmKinds';
export * from './times';
export * from './gestures';
export * from './localHome';
export * from './spacers';
