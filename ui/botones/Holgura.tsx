import { View } from 'react-native';

/** Widens the touch area of the control that holds it, by `n` points on each side. The browser knows no `hitSlop`. */
export function Holgura({ n }: { n: number }) {
  return <View collapsable={false} style={{ position: 'absolute', top: -n, right: -n, bottom: -n, left: -n }} />;
}
