import { StyleSheet, View } from 'react-native';
import { type FirmaClase, type SesionLocal } from '@/core/registros';
import { textoEjercicios } from '@/practice/ficha';
import { type Cambio } from '@/review/clase';
import { cuando } from '@/review/frases';
import { FirmaVista } from '@/review/FirmaVista';
import { useAjustesClases } from '@/students/ajustes';
import { dadasDe } from '@/students/contadas';
import { Boton } from '@/ui/Boton';
import { CabeceraVolver } from '@/ui/CabeceraVolver';
import { hora } from '@/ui/formato';
import { FilaGrupo, Grupo } from '@/ui/Grupo';
import { Pantalla } from '@/ui/Pantalla';
import { confirmar } from '@/ui/peticiones';
import { Tarjeta } from '@/ui/Tarjeta';
import { toast } from '@/ui/toast';
import { C } from '@/ui/tokens';
import { useZonaTutorial } from '@/ui/tutorial/useZonaTutorial';
import { Etiqueta, Txt } from '@/ui/Txt';
import { sinFirmas } from './firmar';

type Props = {
  clase: SesionLocal;
  linea: string;
  onVolver: () => void;
  /** The teacher who gave the class may take the signatures back. */
  onAnular?: (cambio: Cambio) => boolean;
};

/** What both signed. */
export function ClaseFirmada({ clase, linea, onVolver, onAnular }: Props) {
  const clases = dadasDe([clase], useAjustesClases());
  const zona = useZonaTutorial('firma.firmada');
  const { kmInicial, kmFinal, ejercicios, observaciones, firmaAlumno, firmaProfesor } = clase.ficha ?? {};
  const conKm = kmInicial !== undefined || clase.prueba !== 'destreza';

  async function anular(cambiar: (cambio: Cambio) => boolean) {
    const seguro = await confirmar('¿Anular las firmas?', 'Para corregir esta clase. Habrá que volver a firmarla.', {
      ok: 'Anular firmas',
      destructivo: true,
    });
    if (seguro && cambiar(sinFirmas)) toast('Firmas anuladas');
  }

  return (
    <Pantalla>
      <CabeceraVolver titulo="Clase firmada" sub={linea} onVolver={onVolver} />
      <Grupo>
        {conKm && <Dato nombre="Km" valor={`${kmInicial ?? '—'} → ${kmFinal ?? '—'}`} />}
        <Dato nombre="Clases" valor={String(clases)} />
        <Dato nombre="Ejercicio" valor={textoEjercicios(ejercicios)} ultima={!observaciones} />
        {!!observaciones && (
          <FilaGrupo ultima>
            <Txt lh={22} style={e.observaciones}>
              {observaciones}
            </Txt>
          </FilaGrupo>
        )}
      </Grupo>
      <View ref={zona} collapsable={false} style={e.firmas}>
        <Firma de="Alumno" firma={firmaAlumno} />
        <Firma de="Profesor" firma={firmaProfesor} />
      </View>
      {firmaAlumno && (
        <Txt s={14} c={C.dim} centrado>
          Firmada {cuando(firmaAlumno.en)} a las {hora(firmaAlumno.en)}
        </Txt>
      )}
      {onAnular && (
        <Boton variante="peligro" texto="Anular firmas para corregir" onPress={() => void anular(onAnular)} />
      )}
    </Pantalla>
  );
}

function Dato({ nombre, valor, ultima }: { nombre: string; valor: string; ultima?: boolean }) {
  return (
    <FilaGrupo ultima={ultima}>
      <Txt c={C.dim}>{nombre}</Txt>
      <Txt f="textoSemi" lh={21} style={e.valor}>
        {valor}
      </Txt>
    </FilaGrupo>
  );
}

function Firma({ de, firma }: { de: string; firma?: FirmaClase }) {
  return (
    <Tarjeta relleno={12} style={e.firma}>
      <Etiqueta>{de}</Etiqueta>
      {firma && <FirmaVista trazo={firma.trazo} alto={44} />}
    </Tarjeta>
  );
}

const e = StyleSheet.create({
  valor: { flex: 1, textAlign: 'right' },
  observaciones: { flex: 1 },
  firmas: { flexDirection: 'row', gap: 12 },
  firma: { flex: 1, gap: 8 },
});
