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
  return (
    <View style={e.fila}>
      {alumnos.map((a, i) => (
        <View key={a.id} ref={i === 0 ? zona : undefined} collapsable={false} style={e.sitio}>
          <Tarjeta a={a} ajustes={ajustes} pagadas={pagadasDe(pagadas, a.id)} />
        </View>
      ))}
      {alumnos.length === 1 && <View style={e.sitio} />}
    </View>
  );
}

type PropsTarjeta = { a: AlumnoLocal; ajustes: AjustesClases; pagadas?: number };

function Tarjeta({ a, ajustes, pagadas }: PropsTarjeta) {
  const router = useRouter();
  const dadas = useRepo(({ listarSesionesDe }) => dadasDe(listarSesionesDe(a.id), ajustes, a.clasesAntes));
  const abrir = () => router.push({ pathname: '/(tabs)/(alumnos)/alumnos/[id]', params: { id: a.id } });
  return <TarjetaAlumno a={a} dadas={dadas} pagadas={pagadas} onPress={abrir} />;
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', gap: 12, paddingBottom: 12 },
  sitio: { flex: 1 },
});
