import { Circle } from 'react-native-svg';
import { HojaCalendario } from './HojaCalendario';
import { Lienzo, Linea, METAL, NARANJA, PAPEL, Sombra, type PropsDibujo } from './Lienzo';

const TINTES = { papel: PAPEL, metal: METAL, rojo: ['#FF6E61', '#DE3A2F'], naranja: NARANJA } as const;

export function DibujoCalendario({ ancho = 136 }: PropsDibujo) {
  return (
    <Lienzo ancho={ancho} caja={[200, 180]} tintes={TINTES}>
      {(t) => (
        <>
          <Sombra x={100} y={168} rx={76} />
          <HojaCalendario papel={t.papel} cabecera={t.rojo} metal={t.metal} marcados={[5]} color="#2585B4" />
          <Circle cx="154" cy="130" r="34" fill={t.naranja} />
          <Circle cx="154" cy="130" r="24" fill={t.papel} />
          <Linea d="M154 115v15l10 6" color="#1B2733" grosor={5} />
        </>
      )}
    </Lienzo>
  );
}
