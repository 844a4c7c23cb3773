import { StyleSheet, View } from 'react-native';
import { useLocalSearchParams } from 'expo-router';
import { useAhora } from '@/core/ahora';
import { type ResumenEscuela } from '@/core/escuela';
import { cuandoES } from '@/core/fechas';
import { SIN_DATOS } from '@/core/peticiones';
import { useEscuelaJefe } from '@/school/escuela';
import { type Plantilla, plantilla } from '@/school/plantilla';
import { DibujoBirrete } from '@/ui/dibujos/DibujoBirrete';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Celdas } from '@/ui/tarjetas/Celdas';
import { Portada } from '@/ui/tarjetas/Portada';
import { SinDatos } from '@/ui/tarjetas/SinDatos';
import { Seccion, Txt } from '@/ui/texto/Txt';
import { TINTE } from '@/ui/tintes';
import { C } from '@/ui/tokens';
import { Zona } from '@/ui/tutorial/Zona';

const entero = (n: number): string => Math.round(n).toLocaleString('es-ES');

/** The key figures of one school. */
export function EstadisticasJefe() {
  const { aid = '' } = useLocalSearchParams<{ aid: string }>();
  const { escuela, profesores, ...carga } = useEscuelaJefe(aid);
  return (
    <Pantalla conTabs gap={22}>
      <CabeceraVolver titulo="Estadísticas" sub={escuela?.nombre} />
      {escuela ? (
        <Cifras escuela={escuela} equipo={plantilla(profesores)} />
      ) : (
        <SinDatos {...carga} texto={SIN_DATOS} />
      )}
    </Pantalla>
  );
}

function Cifras({ escuela, equipo }: { escuela: ResumenEscuela; equipo: Plantilla }) {
  const ahora = useAhora();
  const { sinEntrar, sinClases, activos } = equipo;
  const aviso = (n: number) => (n ? C.ambarTexto : undefined);
  const ultima = escuela.ultima_practica;
  return (
    <>
      <Portada
        tinte={TINTE.estadisticas}
        sf="graduationcap.fill"
        rotulo="Alumnos"
        valor={entero(escuela.alumnos_activos)}
        unidad={escuela.alumnos_activos === 1 ? 'activo' : 'activos'}
        dibujo={<DibujoBirrete ancho={108} />}
        sitio={{ top: 12, right: 8 }}
      >
        <Txt s={14} lh={19} c={TINTE.estadisticas.texto} style={e.texto}>
          {`${entero(escuela.alumnos_activos_30d)} ${escuela.alumnos_activos_30d === 1 ? 'ha' : 'han'} dado clase en los últimos 30 días`}
        </Txt>
      </Portada>
      <Zona id="jefe.estadisticas" style={e.seccion}>
        <Seccion>Alumnos</Seccion>
        <Celdas
          grande
          tinte={TINTE.estadisticas}
          items={[
            { etiqueta: 'Activos', valor: entero(escuela.alumnos_activos) },
            { etiqueta: 'Listos', valor: entero(escuela.alumnos_aptos) },
            { etiqueta: 'Aprobados', valor: entero(escuela.alumnos_aprobados) },
          ]}
        />
      </Zona>
      <View style={e.seccion}>
        <Seccion>Clases</Seccion>
        <Celdas
          grande
          tinte={TINTE.agenda}
          items={[
            { etiqueta: 'Prácticas', valor: entero(escuela.practicas) },
            { etiqueta: 'Horas', valor: entero(escuela.horas) },
            { etiqueta: 'Km', valor: entero(escuela.km) },
          ]}
        />
        <Txt s={14} c={C.dim}>
          {ultima ? `Última práctica ${cuandoES(Date.parse(ultima), ahora)}.` : 'Todavía no hay prácticas.'}
        </Txt>
      </View>
      <View style={e.seccion}>
        <Seccion>Profesores</Seccion>
        <Celdas
          grande
          tinte={TINTE.profesores}
          items={[
            { etiqueta: 'En plantilla', valor: activos.length },
            { etiqueta: 'Activos 30 d', valor: entero(escuela.profesores_activos_30d) },
          ]}
        />
        <Celdas
          grande
          tinte={TINTE.profesores}
          items={[
            { etiqueta: 'Sin entrar', valor: sinEntrar.length, color: aviso(sinEntrar.length) },
            { etiqueta: 'Sin clases', valor: sinClases.length, color: aviso(sinClases.length) },
          ]}
        />
        <Txt s={13} lh={18} c={C.dim}>
          «Sin entrar»: aún no han cambiado la contraseña que se les dio, así que no han entrado en la app. «Sin
          clases»: todavía no han dado ninguna práctica. «Activos 30 d»: han dado alguna en los últimos 30 días.
        </Txt>
      </View>
    </>
  );
}

const e = StyleSheet.create({
  texto: { maxWidth: '60%' },
  seccion: { gap: 12 },
});
