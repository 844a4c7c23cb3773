import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRouter } from 'expo-router';
import { actividades, autoescuelas, porRevisar, useFresco } from '@/platform/datos';
import { SIN_CIFRAS } from '@/school/datos';
import { DibujoBirrete } from '@/ui/dibujos/DibujoBirrete';
import { DibujoCalendario } from '@/ui/dibujos/DibujoCalendario';
import { DibujoCredencial } from '@/ui/dibujos/DibujoCredencial';
import { Etiqueta } from '@/ui/etiquetas/Etiqueta';
import { CajaSuave } from '@/ui/IconoCaja';
import { IcoChevron } from '@/ui/iconos';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { type Simbolo } from '@/ui/simbolos';
import { Cifra } from '@/ui/tarjetas/Cifra';
import { FilaGrupo, Grupo } from '@/ui/tarjetas/Grupo';
import { Pieza } from '@/ui/tarjetas/Pieza';
import { Portada } from '@/ui/tarjetas/Portada';
import { SinDatos } from '@/ui/tarjetas/SinDatos';
import { Rotulo } from '@/ui/texto/Rotulo';
import { Txt } from '@/ui/texto/Txt';
import { TINTE, type TinteApartado, VERDE_TEXTO } from '@/ui/tintes';
import { C } from '@/ui/tokens';
import { incidenciasDe } from './incidencias';
import { useIdAE } from './PantallaAE';

const SIN_SABER = '–';

/** One school for the staff, and the ways to all that is to be done there. */
export function Autoescuela() {
  const id = useIdAE();
  const router = useRouter();
  const { datos, fallo, recargar } = useFresco(autoescuelas, id);
  const { datos: actividad } = useFresco(actividades, id);
  const { datos: revisar } = useFresco(porRevisar, id);
  const abrir = (pantalla: 'profesores' | 'alumnos' | 'direccion' | 'oficina' | 'modulos' | 'incidencias') =>
    router.push({ pathname: `/plataforma/autoescuelas/[id]/${pantalla}` as const, params: { id } });

  if (!datos)
    return (
      <Pantalla conTabs>
        <CabeceraVolver titulo="Autoescuela" />
        <SinDatos fallo={fallo} recargar={recargar} texto={SIN_CIFRAS} filas={5} />
      </Pantalla>
    );

  const { nombre, direccion, oficina, profesores, modulos } = datos;
  const plantilla = profesores.filter(({ estado }) => estado !== 'baja').length;
  const interruptores = Object.values(modulos);
  const incidencias = revisar && incidenciasDe(revisar, profesores).length;
  return (
    <Pantalla conTabs>
      <CabeceraVolver titulo={nombre || 'Autoescuela'} />
      <Portada
        tinte={TINTE.agenda}
        sf="calendar"
        rotulo="Últimos 30 días"
        valor={actividad?.practicas.toLocaleString('es-ES') ?? SIN_SABER}
        unidad={actividad?.practicas === 1 ? 'práctica' : 'prácticas'}
        dibujo={
          <View style={e.dibujo}>
            <DibujoCalendario ancho={106} />
          </View>
        }
      >
        {actividad && (
          <Txt s={15} lh={21} c={TINTE.agenda.texto}>
            {'con '}
            <Cuantos n={actividad.alumnos} uno="alumno" varios="alumnos" />
            {' y '}
            <Cuantos n={actividad.profesores} uno="profesor" varios="profesores" />
          </Txt>
        )}
      </Portada>
      <View style={e.losetas}>
        <Loseta
          tinte={TINTE.profesores}
          sf="person.2.fill"
          titulo="Profesores"
          valor={plantilla}
          unidad="en plantilla"
          dibujo={<DibujoCredencial ancho={50} />}
          onPress={() => abrir('profesores')}
        />
        <Loseta
          tinte={TINTE.alumnos}
          sf="graduationcap.fill"
          titulo="Alumnos"
          valor={actividad?.activos ?? SIN_SABER}
          unidad={actividad?.activos === 1 ? 'activo' : 'activos'}
          dibujo={<DibujoBirrete ancho={66} />}
          onPress={() => abrir('alumnos')}
        />
      </View>
      <Grupo>
        <Fila sf="person.fill" tinte={TINTE.agenda} titulo="Dirección" onPress={() => abrir('direccion')}>
          {direccion.length ? (
            <Valor>{direccion.map((jefe) => jefe.nombre.split(' ')[0]).join(', ')}</Valor>
          ) : (
            <Valor c={C.ambarTexto}>Nadie</Valor>
          )}
        </Fila>
        <Fila sf="building.2" tinte={TINTE.flota} titulo="Oficina" onPress={() => abrir('oficina')}>
          {oficina ? <Valor c={VERDE_TEXTO}>Activa</Valor> : <Valor>No</Valor>}
        </Fila>
        <Fila sf="square.grid.2x2" tinte={TINTE.tuAgenda} titulo="Módulos" onPress={() => abrir('modulos')}>
          <Valor>{`${interruptores.filter((valor) => valor === true).length} de ${interruptores.length}`}</Valor>
        </Fila>
        <Fila
          sf="exclamationmark.triangle.fill"
          tinte={TINTE.rendimiento}
          titulo="Incidencias"
          onPress={() => abrir('incidencias')}
          ultima
        >
          {incidencias ? (
            <Etiqueta tono="aviso" texto={String(incidencias)} />
          ) : (
            <Valor>{String(incidencias ?? SIN_SABER)}</Valor>
          )}
        </Fila>
      </Grupo>
    </Pantalla>
  );
}

type PropsLoseta = {
  tinte: TinteApartado;
  sf: Simbolo;
  titulo: string;
  valor: string | number;
  unidad: string;
  dibujo: ReactNode;
  onPress: () => void;
};

const Loseta = ({ tinte, sf, titulo, valor, unidad, dibujo, onPress }: PropsLoseta) => (
  <Pieza tinte={tinte} etiqueta={`${titulo}: ${valor}`} onPress={onPress} style={e.loseta}>
    <View style={e.enLoseta}>{dibujo}</View>
    <Rotulo sf={sf} texto={titulo} tinte={tinte} />
    <Cifra valor={valor} unidad={unidad} tinte={tinte} />
  </Pieza>
);

const Cuantos = ({ n, uno, varios }: { n: number; uno: string; varios: string }) => (
  <Txt f="textoSemi" s={15} lh={21} c={TINTE.agenda.tinta}>
    {`${n} ${n === 1 ? uno : varios}`}
  </Txt>
);

const Valor = ({ c = C.dim, children }: { c?: string; children: string }) => (
  <Txt f="textoSemi" s={15} c={c} numberOfLines={1} style={e.valor}>
    {children}
  </Txt>
);

type PropsFila = {
  sf: Simbolo;
  tinte: TinteApartado;
  titulo: string;
  onPress: () => void;
  ultima?: boolean;
  children: ReactNode;
};

const Fila = ({ sf, tinte, titulo, onPress, ultima, children }: PropsFila) => (
  <FilaGrupo onPress={onPress} ultima={ultima}>
    <CajaSuave sf={sf} fondo={tinte.fondo} color={tinte.tinta} />
    <Txt f="textoSemi" s={17} style={e.titulo}>
      {titulo}
    </Txt>
    {children}
    <IcoChevron size={16} color={C.dim3} />
  </FilaGrupo>
);

const e = StyleSheet.create({
  dibujo: { position: 'absolute', top: 14, right: 12 },
  losetas: { flexDirection: 'row', gap: 12 },
  loseta: { flex: 1, gap: 4, minHeight: 148 },
  enLoseta: { position: 'absolute', right: 10, bottom: 10 },
  titulo: { flex: 1 },
  valor: { maxWidth: '45%' },
});
