import { StyleSheet, View } from 'react-native';
import { BotonFiltroTipos } from '@/students/BotonFiltroTipos';
import { type FiltroTipos } from '@/students/permisos';
import { Buscador } from '@/ui/campos/Buscador';
import { useBusqueda } from '@/ui/campos/busqueda';
import { useZonaTutorial } from '@/ui/tutorial/useZonaTutorial';

type Props = { onBuscar: (texto: string) => void; tipos: FiltroTipos; onFiltrar: (tipos: FiltroTipos) => void };

export function BarraBusqueda({ onBuscar, tipos, onFiltrar }: Props) {
  const [texto, ponerTexto] = useBusqueda(onBuscar);
  const zona = useZonaTutorial('alumnos.buscador');
  return (
    <View style={e.fila}>
      <View ref={zona} collapsable={false} style={e.buscador}>
        <Buscador
          aria-label="Buscar un alumno"
          placeholder="Buscar un alumno"
          value={texto}
          onChangeText={ponerTexto}
        />
      </View>
      <BotonFiltroTipos tipos={tipos} onCambiar={onFiltrar} />
    </View>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  buscador: { flex: 1 },
});
