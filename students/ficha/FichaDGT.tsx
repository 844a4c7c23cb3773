import { StyleSheet, View } from 'react-native';
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useMiEscuela } from '@/core/ajustesEscuela';
import { useMemoria } from '@/core/memoria';
import { usePerfil } from '@/core/perfil';
import { esMia, type AlumnoLocal } from '@/core/registros';
import { useAlumno, useClasesDe } from '@/core/repo';
import { nombreCompleto } from '@/records/estado';
import { firmada } from '@/records/ficha';
import { BuscarAlumno } from '@/students/SinAlumno';
import { DibujoCoche } from '@/ui/dibujos/DibujoCoche';
import { Etiqueta } from '@/ui/etiquetas/Etiqueta';
import { ChipAviso } from '@/ui/etiquetas/Pastilla';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Celdas } from '@/ui/tarjetas/Celdas';
import { Portada } from '@/ui/tarjetas/Portada';
import { Vacio } from '@/ui/tarjetas/Vacio';
import { contar } from '@/ui/texto/frases';
import { SeccionCon } from '@/ui/texto/SeccionCon';
import { Txt } from '@/ui/texto/Txt';
import { TINTE } from '@/ui/tintes';
import { AvisosFicha } from './AvisosFicha';
import { BotonesFicha } from './BotonesFicha';
import { escuelaFicha } from './datos';
import { FilaClase } from './FilaClase';
import { profesoresFicha } from './fuentes';
import { hojaDe } from './hoja';

/** A student's official record sheet: what it will say, and the sheet itself as a PDF. */
export function FichaDGT() {
  const { id = '', enPractica } = useLocalSearchParams<{ id: string; enPractica?: string }>();
  const alumno = useAlumno(id);
  return alumno ? <Ficha alumno={alumno} enPractica={enPractica === '1'} /> : <BuscarAlumno id={id} />;
}

function Ficha({ alumno, enPractica }: { alumno: AlumnoLocal; enPractica: boolean }) {
  const router = useRouter();
  const yo = usePerfil();
  const { clases, profesor: idProfesor } = hojaDe(alumno, useClasesDe(alumno.id), yo);
  const sinFirmar = clases.filter(({ ficha }) => !firmada(ficha)).length;
  const firmadas = clases.length - sinFirmar;

  const escuela = useMiEscuela();
  const { datos: profesor } = useMemoria(profesoresFicha, idProfesor);

  return (
    <Pantalla
      pie={<BotonesFicha alumno={alumno} />}
      lista={{
        data: clases,
        keyExtractor: (clase) => clase.id,
        initialNumToRender: 5,
        windowSize: 7,
        renderItem: ({ item }) => (
          <View style={e.clase}>
            <FilaClase
              clase={item}
              mia={esMia(item, yo?.id)}
              onAbrir={() => router.push({ pathname: '/sesiones/[id]/firma', params: { id: item.id } })}
            />
          </View>
        ),
        ListEmptyComponent: <Vacio texto="Sin prácticas todavía." />,
      }}
    >
      <CabeceraVolver titulo="Ficha DGT" sub={nombreCompleto(alumno)} />
      <Portada
        tinte={TINTE.flota}
        sf="doc.text"
        rotulo="Formación práctica"
        valor={clases.length}
        unidad={clases.length === 1 ? 'práctica' : 'prácticas'}
        dibujo={<DibujoCoche ancho={130} />}
        sitio={{ right: -24, bottom: 8 }}
      >
        {clases.length > 0 && <Txt f="textoSemi" s={15}>{`${contar(firmadas, 'firmada')} por los dos`}</Txt>}
        {sinFirmar > 0 && <ChipAviso texto={`${sinFirmar} sin firmar`} />}
      </Portada>
      <AvisosFicha
        alumno={alumno}
        profesor={profesor ?? null}
        escuela={escuela ? escuelaFicha(escuela) : null}
        yo={yo?.id}
        enPractica={enPractica}
      />
      <View style={e.celdas}>
        <Celdas
          tinte={TINTE.flota}
          items={[
            { etiqueta: 'DNI/NIE', valor: alumno.dni || '—' },
            { etiqueta: 'Permiso', valor: alumno.permiso || 'B' },
          ]}
        />
        <Celdas tinte={TINTE.flota} items={[{ etiqueta: 'Profesor', valor: profesor?.nombre ?? '—' }]} />
      </View>
      <SeccionCon
        titulo="Prácticas"
        derecha={sinFirmar > 0 && <Etiqueta texto={`${sinFirmar} sin firmar`} tono="aviso" />}
      />
    </Pantalla>
  );
}

const e = StyleSheet.create({
  clase: { paddingBottom: 10 },
  celdas: { gap: 6 },
});
