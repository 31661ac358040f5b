const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// Modules that need each other meet at their facades, at call time: such a circle is no fault to warn of.
config.resolver.requireCycleIgnorePatterns = [/(^|[/\\])(node_modules|app)[/\\]/];
module.exports = config;
