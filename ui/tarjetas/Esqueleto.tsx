import { StyleSheet, View } from 'react-native';
import { C } from '@/ui/tokens';
import { FilaGrupo, Grupo } from './Grupo';

/** Stands where a list is about to be, with rows of the same height. */
export function Esqueleto({ filas = 3 }: { filas?: number }) {
  return (
    <View role="progressbar" aria-label="Cargando">
      <Grupo>
        {Array.from({ length: filas }, (_, i) => (
          <FilaGrupo key={i} ultima={i === filas - 1}>
            <View style={e.circulo} />
            <View style={e.textos}>
              <View style={[e.barra, { width: '62%', height: 14 }]} />
              <View style={[e.barra, { width: '38%', height: 11 }]} />
            </View>
          </FilaGrupo>
        ))}
      </Grupo>
    </View>
  );
}

const e = StyleSheet.create({
  circulo: { width: 44, height: 44, borderRadius: 22, backgroundColor: C.gris },
  textos: { flex: 1, gap: 8 },
  barra: { borderRadius: 7, backgroundColor: C.gris },
});
