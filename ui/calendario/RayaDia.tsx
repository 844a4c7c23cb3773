import { View } from 'react-native';
import { C } from '@/ui/tokens';

/** Says below the number of a day that there is something. */
export const RayaDia = ({ color }: { color: string }) => (
  <View style={{ width: 18, height: 4, borderRadius: 2, backgroundColor: color }} />
);

/** By how many hours are free: plenty, two, one. */
export const colorLibres = (n: number): string => (n > 2 ? C.ok : n === 2 ? C.gD : C.ambar);
