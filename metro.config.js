const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// Modules that need each other meet at their facades, at call time: such a circle is no fault to warn of.
config.resolver.requireCycleIgnorePatterns = [/(^|[/\\])(node_modules|app)[/\\]/];
// A build's settings are written into its code: with others, nothing transformed before may be used.
config.cacheVersion = `${config.cacheVersion} ${process.env.EXPO_PUBLIC_LUMENO_SETTINGS ?? ''}`;
module.exports = config;
