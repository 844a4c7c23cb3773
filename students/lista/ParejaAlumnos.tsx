import { type Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRouter } from 'expo-router';
import { type AlumnoLocal } from '@/core/registros';
import { useRepo } from '@/core/repo';
import { type AjustesClases } from '@/records/clases';
import { dadasDe, type Pagadas } from '@/records/contadas';
import { pagadasDe } from '@/records/pagadas';
import { TarjetaAlumno } from '@/students/TarjetaAlumno';

type Props = {
  alumnos: readonly AlumnoLocal[];
  pagadas: Pagadas;
  ajustes: AjustesClases;
  /** For the first card. */
  zona?: Ref<View>;
};

/** A row of the list. */
export function ParejaAlumnos({ alumnos, pagadas, ajustes, zona }: Props) {
  const router = useRouter();
  const { listarSesionesDe } = useRepo();
  return (
    <View style={e.fila}>
      {alumnos.map((a, i) => (
        <View key={a.id} ref={i === 0 ? zona : undefined} collapsable={false} style={e.sitio}>
          <TarjetaAlumno
            a={a}
            dadas={dadasDe(listarSesionesDe(a.id), ajustes, a.clasesAntes)}
            pagadas={pagadasDe(pagadas, a.id)}
            onPress={() => router.push({ pathname: '/(tabs)/(alumnos)/alumnos/[id]', params: { id: a.id } })}
          />
        </View>
      ))}
      {alumnos.length === 1 && <View style={e.sitio} />}
    </View>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', gap: 12, paddingBottom: 12 },
  sitio: { flex: 1 },
});
