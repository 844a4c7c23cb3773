import { createRequire } from 'node:module';

const { getDefaultConfig } = createRequire(import.meta.url)('expo/metro-config');
const config = getDefaultConfig(import.meta.dirname);

// The workshop (routes/taller) holds pages for development and tests. Released builds are made without it.
if (process.env.NODE_ENV === 'production' && !process.env.VELMORA_TALLER)
  config.resolver.blockList = [config.resolver.blockList ?? [], /[\\/]routes[\\/]taller[\\/].*/].flat();

export default config;
