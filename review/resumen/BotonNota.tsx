import { BotonPie } from './BotonPie';

type Props = { titulo: string; texto: string; onPress: () => void };

export function BotonNota({ titulo, texto, onPress }: Props) {
  if (!texto.trim()) return <BotonPie texto={titulo} onPress={onPress} />;
  return <BotonPie hecho texto={`✓ ${titulo}`} etiqueta={`${titulo}, escrita: ${texto}`} onPress={onPress} />;
}
