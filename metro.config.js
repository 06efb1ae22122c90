const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm'); // SQLite in the browser
config.cacheVersion = __dirname; // the cache remembers the routes folder, so each checkout needs its own
// A module is run when it is first needed: the start is a tenth quicker than with all of them at once.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: true, inlineRequires: true },
});
if (process.env.SCREENS === 'apart') {
  config.resolver.resolveRequest = (context, name, platform) =>
    name === 'expo-router/_ctx'
      ? { type: 'sourceFile', filePath: require.resolve('./scripts/devRoutes.js') }
      : context.resolveRequest(context, name, platform);
}
module.exports = config;
