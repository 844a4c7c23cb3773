import { Etiqueta, Seccion, Titulo, Txt } from '@/ui/texto/Txt';
import { C, F } from '@/ui/tokens';
import { Apartado } from './Apartado';

export function Textos() {
  return (
    <Apartado titulo="Textos">
      <Titulo>María de los Ángeles Fernández-Villaverde</Titulo>
      <Seccion>Próximas clases</Seccion>
      <Etiqueta>Horas de práctica</Etiqueta>
      <Txt>Cada recorrido cuenta: 16 puntos, para leer.</Txt>
      <Txt s={14} c={C.dim}>
        A 14 puntos el texto gana algo de peso.
      </Txt>
      {Object.keys(F).map((f) => (
        <Txt key={f} f={f as keyof typeof F}>
          {f}: Ñandú, cigüeña, 1.234,50 €
        </Txt>
      ))}
    </Apartado>
  );
}
