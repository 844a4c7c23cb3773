import { use } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDemo } from '@/core/demo';
import { type ResumenEscuela } from '@/core/escuela';
import { useFresco } from '@/core/foco';
import { PROPIO, useRecordado } from '@/core/memoria';
import { useOcupado } from '@/core/ocupado';
import { nombresProfesores } from '@/records/profesores';
import { avisosDireccion, marcarAvisoVisto, panel } from '@/school/datos';
import { usePulsoJefe } from '@/school/escuela';
import { plantilla } from '@/school/plantilla';
import { Sitio } from '@/school/sitio';
import { Boton } from '@/ui/botones/Boton';
import { SinDatos } from '@/ui/tarjetas/SinDatos';
import { Txt } from '@/ui/texto/Txt';
import { C, R } from '@/ui/tokens';
import { Zona } from '@/ui/tutorial/Zona';
import { toast } from '@/ui/ventanas/toast';
import { AhoraMismo, Hoy } from './Ahora';
import { PiezasAnalisis, PiezasGestion } from './Piezas';
import { SemanaJefe } from './SemanaJefe';

/** One school: its tiles, and in the analysis what goes on there. */
export function Escuela({ escuela }: { escuela: ResumenEscuela }) {
  const { modo } = use(Sitio);
  const { muestras } = useDemo();
  const { autoescuela_id: aid } = escuela;
  const pulso = usePulsoJefe(aid);
  const { datos, resumen, fallo, recargar } = pulso;
  const profesores = useRecordado(panel, PROPIO)?.profesores ?? [];
  const equipo = plantilla(profesores, aid);
  const { datos: nombres } = useFresco(nombresProfesores, aid);
  const nombreDe = (id: string) =>
    nombres?.get(id) ?? profesores.find(({ profesor_id }) => profesor_id === id)?.nombre ?? 'Profesor';

  if (modo === 'gestion')
    return (
      <>
        <AvisosSinVer aid={aid} />
        {/* They fill the screen, but in the tour leave room for its bubble. */}
        <Zona id="escuela.bloques" style={!muestras && e.bloques}>
          <PiezasGestion aid={aid} equipo={equipo} resumen={resumen} alumnos={datos?.alumnos} nombreDe={nombreDe} />
        </Zona>
      </>
    );
  return (
    <>
      <AvisosSinVer aid={aid} />
      <Zona id="escuela.bloques">
        <PiezasAnalisis escuela={escuela} equipo={equipo} />
      </Zona>
      {datos && resumen ? (
        <>
          <AhoraMismo clases={resumen.ahora} alumnos={datos.alumnos} nombreDe={nombreDe} />
          <Hoy profesores={resumen.hoy} nombreDe={nombreDe} />
        </>
      ) : (
        <SinDatos fallo={fallo} recargar={recargar} texto="No se han podido cargar las clases. Revisa la conexión." />
      )}
      <SemanaJefe aid={aid} actual={pulso} nombreDe={nombreDe} />
    </>
  );
}

/** What the platform has to say. One that a head has seen is gone for the others too. */
function AvisosSinVer({ aid }: { aid: string }) {
  const { datos } = useFresco(avisosDireccion, aid);
  const [ocupado, ocupar] = useOcupado();
  const visto = (id: string) =>
    ocupar(async () => {
      const fallo = await marcarAvisoVisto(id);
      if (fallo !== null) return toast(fallo, 'error');
      avisosDireccion.poner(aid, datos?.filter((aviso) => aviso.id !== id) ?? []);
    });
  return datos?.map(({ id, texto }) => (
    <View key={id} style={e.aviso}>
      <Txt lh={22} c={C.avisoTexto}>
        {texto}
      </Txt>
      <Boton variante="blanco" compacto texto="Entendido" desactivado={ocupado} onPress={() => void visto(id)} />
    </View>
  ));
}

const e = StyleSheet.create({
  bloques: { flexGrow: 1 },
  aviso: {
    gap: 12,
    padding: 16,
    borderWidth: 1,
    borderColor: C.avisoBorde,
    borderRadius: R.tarjeta,
    backgroundColor: C.avisoFondo,
  },
});
