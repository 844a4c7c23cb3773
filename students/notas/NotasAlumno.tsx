import { StyleSheet, View } from 'react-native';
import { useLocalSearchParams, useRouter } from 'expo-router';
import { type NotaClase, type SesionLocal } from '@/core/registros';
import { useAlumno, useClasesDe } from '@/core/repo';
import { primerNombre } from '@/core/texto';
import { nombreCompleto } from '@/records/estado';
import { BuscarAlumnoAqui } from '@/students/SinAlumno';
import { Pildora } from '@/ui/etiquetas/Pildora';
import { IcoChevron } from '@/ui/iconos';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Sf } from '@/ui/Sf';
import { type Simbolo } from '@/ui/simbolos';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { Vacio } from '@/ui/tarjetas/Vacio';
import { fechaNumerica } from '@/ui/texto/formato';
import { nombreSesion, numerarSesiones } from '@/ui/texto/nombres';
import { Etiqueta, Txt } from '@/ui/texto/Txt';
import { TINTE } from '@/ui/tintes';
import { C, R } from '@/ui/tokens';
import { useZonaTutorial } from '@/ui/tutorial/useZonaTutorial';

const TINTA = TINTE.tuAgenda;

type ConNota = SesionLocal & { nota: NotaClase };

const conNota = (sesion: SesionLocal): sesion is ConNota =>
  !!sesion.nota?.texto.trim() || !!sesion.nota?.paraAlumno?.trim();

/** What the teachers wrote about a student's classes. */
export function NotasAlumno() {
  const { id = '' } = useLocalSearchParams<{ id: string }>();
  const alumno = useAlumno(id);
  const sesiones = useClasesDe(id);
  const numeros = numerarSesiones(sesiones);
  const zona = useZonaTutorial('notas.primera');
  const anotadas = sesiones.filter(conNota);

  return (
    <Pantalla>
      <CabeceraVolver titulo="Notas" sub={alumno ? nombreCompleto(alumno) : undefined} />
      {anotadas.map((sesion, i) => (
        <View key={sesion.id} ref={i === 0 ? zona : undefined} collapsable={false}>
          <Nota sesion={sesion} titulo={nombreSesion(sesion, numeros.get(sesion.id))} />
        </View>
      ))}
      {!alumno && !anotadas.length && <BuscarAlumnoAqui id={id} />}
      {alumno && !anotadas.length && <Vacio texto="Todavía no hay notas. Se escriben al revisar cada práctica." />}
    </Pantalla>
  );
}

function Nota({ sesion, titulo }: { sesion: ConNota; titulo: string }) {
  const router = useRouter();
  const { id, inicio, nota } = sesion;
  const autor = primerNombre(nota.autor);
  return (
    <Tarjeta relleno={16} style={e.nota} onPress={() => router.push({ pathname: '/sesiones/[id]', params: { id } })}>
      <View style={e.cabecera}>
        <Txt f="textoSemi" numberOfLines={1} style={e.titulo}>
          {titulo}
        </Txt>
        <View style={e.cuando}>
          <Pildora
            sf="calendar"
            texto={autor ? `${fechaNumerica(inicio)}, ${autor}` : fechaNumerica(inicio)}
            tinte={TINTA}
          />
          <IcoChevron size={16} color={C.dim3} />
        </View>
      </View>
      {!!nota.texto.trim() && <Apartado sf="lock.fill" titulo="Nota interna" texto={nota.texto} />}
      {!!nota.paraAlumno?.trim() && (
        <View style={e.paraAlumno}>
          <Apartado sf="person.fill" titulo="Nota para el alumno" texto={nota.paraAlumno} />
        </View>
      )}
    </Tarjeta>
  );
}

function Apartado({ sf, titulo, texto }: { sf: Simbolo; titulo: string; texto: string }) {
  return (
    <View style={e.apartado}>
      <View style={e.rotulo}>
        <Sf name={sf} size={12} color={TINTA.texto} />
        <Etiqueta s={12} ls={0.6} c={TINTA.texto}>
          {titulo}
        </Etiqueta>
      </View>
      <Txt lh={22}>{texto.trim()}</Txt>
    </View>
  );
}

const e = StyleSheet.create({
  nota: { gap: 12 },
  cabecera: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 10, rowGap: 4 },
  titulo: { flexShrink: 1 },
  cuando: { flexDirection: 'row', alignItems: 'center', gap: 10, marginLeft: 'auto' },
  apartado: { gap: 4 },
  rotulo: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  paraAlumno: { padding: 12, borderRadius: R.campo, backgroundColor: TINTA.suave },
});
