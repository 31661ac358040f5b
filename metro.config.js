const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// No warnings about import cycles: the modules in them only need each other's facades when they are called.
config.resolver.requireCycleIgnorePatterns = [/(^|[/\\])(node_modules|app)[/\\]/];
// The settings are compiled into the code, so a build with other settings must not use transformed files from the cache.
config.cacheVersion = `${config.cacheVersion} ${process.env.EXPO_PUBLIC_LUMENO_SETTINGS ?? ''}`;
/** The barcode reader for browsers without their own is a WebAssembly file. */
config.resolver.assetExts.push('wasm');
module.exports = config;

/**
 * For browsers, only the imported parts of React Native are bundled. One file of the navigation stack would import all
 * of it, to look for a part that it can do without.
 */
config.resolver.resolveRequest = (context, name, platform) => (
  process.env.LUMENO_GALLERY && name === './app/core/entry'
    // Shows the gallery of components instead of the app.
    ? context.resolveRequest(context, './tools/pictures/gallery', platform)
    : platform === 'web' && name === 'react-native-screens'
    ? context.resolveRequest(context, `${__dirname}/app/platform/screens`, platform)
    : platform === 'web' && name.endsWith('/RefreshControl')
    ? context.resolveRequest(context, `${__dirname}/app/platform/RefreshControl`, platform)
    : platform === 'web' && name.endsWith('/InteractionManager') && context.originModulePath.includes('@react-navigation')
    ? { type: 'empty' }
    : context.resolveRequest(context, name, platform)
);
