const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm'); // SQLite in the browser
config.cacheVersion = __dirname; // the cache remembers the routes folder, so each checkout needs its own
module.exports = config;
