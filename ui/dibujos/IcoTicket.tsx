import Svg, { Path } from 'react-native-svg';
import { TINTE } from '@/ui/tintes';

/** A ticket with its perforation. */
export function IcoTicket({ size = 17, color = TINTE.tickets.tinta }: { size?: number; color?: string }) {
  const trazo = { stroke: color, strokeWidth: 2.2, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden>
      <Path d="M3.5 5.5h17v4a2.5 2.5 0 0 0 0 5v4h-17v-4a2.5 2.5 0 0 0 0-5z" {...trazo} />
      <Path d="M9.2 7v10.5" {...trazo} strokeDasharray="2 2.5" />
    </Svg>
  );
}
