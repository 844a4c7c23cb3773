import { G, Path, Rect } from 'react-native-svg';
import { GRIS, Linea } from './Lienzo';

type Props = { papel: string; cabecera: string; metal: string; marcados: readonly number[]; color: string };

/** A desk calendar's sheet of twelve days, some of them marked. */
export function HojaCalendario({ papel, cabecera, metal, marcados, color }: Props) {
  return (
    <G transform="rotate(-4 88 92)">
      <Rect x="24" y="36" width="128" height="122" rx="20" fill="#B4C1CA" />
      <Rect x="24" y="28" width="128" height="124" rx="20" fill={papel} />
      <Path d="M24 66V48a20 20 0 0 1 20-20h88a20 20 0 0 1 20 20v18z" fill={cabecera} />
      <Linea d="M33 50a12 12 0 0 1 12-12h16" color="#FFFFFF" grosor={5} opacity={0.35} />
      {[58, 118].map((x) => (
        <G key={x}>
          <Rect x={x - 8} y="38" width="16" height="10" rx="5" fill="#001826" opacity="0.25" />
          <Rect x={x - 5} y="16" width="10" height="28" rx="5" fill={metal} />
        </G>
      ))}
      {Array.from({ length: 12 }, (_, i) => (
        <Rect
          key={i}
          x={39 + (i % 4) * 26}
          y={78 + Math.floor(i / 4) * 22}
          width="20"
          height="16"
          rx="5"
          fill={marcados.includes(i) ? color : GRIS}
        />
      ))}
    </G>
  );
}
