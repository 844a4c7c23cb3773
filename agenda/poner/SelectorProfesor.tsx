import { StyleSheet } from 'react-native';
import { type Profesor } from '@/records/profesores';
import { Avatar } from '@/ui/etiquetas/Avatar';
import { IcoChevron } from '@/ui/iconos';
import { FilaGrupo, Grupo } from '@/ui/tarjetas/Grupo';
import { iniciales } from '@/ui/texto/nombres';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { elegir } from '@/ui/ventanas/peticiones';
import { nombreDe } from './escritor';

type Props = {
  profesores: readonly Profesor[];
  profesor: string | null;
  /** The signed-in person. */
  yo: string;
  onCambiar: (id: string) => void;
};

/** For heads: whose agenda it is. */
export function SelectorProfesor({ profesores, profesor, yo, onCambiar }: Props) {
  if (!profesores.length) return null;
  const nombre = nombreDe(profesores, profesor, yo);

  async function preguntar() {
    const nombres = profesores.map((otro) => (otro.id === yo ? `${otro.nombre} (tú)` : otro.nombre));
    const elegido = profesores[(await elegir('¿En la agenda de quién?', nombres)) ?? -1];
    if (elegido) onCambiar(elegido.id);
  }
  return (
    <Grupo>
      <FilaGrupo ultima onPress={preguntar}>
        {profesor && <Avatar id={profesor} texto={iniciales(nombre)} tam={36} />}
        <Txt c={C.dim} style={e.etiqueta}>
          Profesor
        </Txt>
        <Txt f="textoSemi" numberOfLines={2} style={e.nombre}>
          {nombre || 'Elige'}
        </Txt>
        <IcoChevron size={16} color={C.dim3} />
      </FilaGrupo>
    </Grupo>
  );
}

const e = StyleSheet.create({
  etiqueta: { flex: 1 },
  nombre: { maxWidth: '58%', textAlign: 'right' },
});
