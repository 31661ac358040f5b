const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// Modules that need each other meet at their facades, at call time: such a circle is no fault to warn of.
config.resolver.requireCycleIgnorePatterns = [/(^|[/\\])(node_modules|app)[/\\]/];
// A build's settings are written into its code: with others, nothing transformed before may be used.
config.cacheVersion = `${config.cacheVersion} ${process.env.EXPO_PUBLIC_LUMENO_SETTINGS ?? ''}`;
/** The reader of codes for browsers that have none. */
config.resolver.assetExts.push('wasm');
module.exports = config;

/**
 * Of a browser's toolkit only the parts that are named come along. One file of the stack names all of it,
 * to look for something that it can do without.
 */
config.resolver.resolveRequest = (context, name, platform) => (
  process.env.LUMENO_GALLERY && name === './app/core/entry'
    // The sheet of components is drawn in the app's place.
    ? context.resolveRequest(context, './tools/pictures/gallery', platform)
    : platform === 'web' && name === 'react-native-screens'
    ? context.resolveRequest(context, `${__dirname}/app/platform/screens`, platform)
    : platform === 'web' && name.endsWith('/InteractionManager') && context.originModulePath.includes('@react-navigation')
    ? { type: 'empty' }
    : context.resolveRequest(context, name, platform)
);
