import { dibujo } from '@/device/dibujo';
import { anchoDe } from './TextoCorto';
import { type PropsTxt, Titulo } from './Txt';

type Props = Omit<PropsTxt, 'children' | 's' | 'lh'> & { children: string; s: number };

/** A title that is never cut: with large text it becomes as small as its longest word needs. */
export function TituloEntero({ children, s, style, ...resto }: Props) {
  const palabras = children.split(/[ -]/);
  const ancho = Math.max(...palabras.map(anchoDe));
  return (
    <Titulo
      numberOfLines={palabras.length}
      adjustsFontSizeToFit
      {...resto}
      style={[{ fontSize: dibujo.medida(s, ancho), lineHeight: dibujo.medida(s * 1.2, ancho / 1.2) }, style]}
    >
      {children}
    </Titulo>
  );
}
