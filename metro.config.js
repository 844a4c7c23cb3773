import { createRequire } from 'node:module';

const { getDefaultConfig } = createRequire(import.meta.url)('expo/metro-config');
const config = getDefaultConfig(import.meta.dirname);

// The workshop (routes/taller) holds pages for development and tests. Released builds are made without it.
if (process.env.NODE_ENV === 'production' && !process.env.VELMORA_TALLER)
  config.resolver.blockList = [config.resolver.blockList ?? [], /[\\/]routes[\\/]taller[\\/].*/].flat();

// A module runs when something of it is first used, not as soon as another one imports it: the first screen needs a
// small part of the app.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: true, inlineRequires: true },
});

export default config;
