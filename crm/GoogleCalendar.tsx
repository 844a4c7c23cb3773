import { StyleSheet, View } from 'react-native';
import { useAhora } from '@/core/ahora';
import { inicioDia } from '@/core/fechas';
import { useFresco } from '@/core/foco';
import { PROPIO } from '@/core/memoria';
import { useOcupado } from '@/core/ocupado';
import { enlaces } from '@/device/enlaces';
import { Boton } from '@/ui/botones/Boton';
import { DibujoReunion } from '@/ui/dibujos/DibujoReunion';
import { CajaSuave } from '@/ui/IconoCaja';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { FilaGrupo, Grupo } from '@/ui/tarjetas/Grupo';
import { Rincon } from '@/ui/tarjetas/Rincon';
import { SinDatos } from '@/ui/tarjetas/SinDatos';
import { Linea } from '@/ui/texto/Linea';
import { Seccion, Txt } from '@/ui/texto/Txt';
import { C, R } from '@/ui/tokens';
import { confirmar } from '@/ui/ventanas/peticiones';
import { decirHecho, toast } from '@/ui/ventanas/toast';
import { desconectarGoogle, google, urlConectarGoogle, useComercial } from './datos';
import { cuandoCorto } from './modelo/cuando';
import { titulo } from './modelo/fichas';
import { VERDE, VIOLETA } from './tintes';

/** The calendar account that sales share. It is linked on a page outside the app. */
export function GoogleCalendar() {
  const { datos: cuenta, fallo, recargar } = useFresco(google, PROPIO);
  const [abriendo, ocupar] = useOcupado();

  const conectar = () =>
    ocupar(async () => {
      const { datos, error } = await urlConectarGoogle();
      const abierto = !!datos?.url && (await enlaces.abrir(datos.url));
      if (!abierto) toast(error ?? 'No se ha podido abrir Google', 'error');
    });

  async function desconectar() {
    const seguro = await confirmar(
      '¿Desconectar Google Calendar?',
      'Las reuniones que se apunten no irán al calendario hasta que se vuelva a conectar. Las que ya están, se quedan.',
      { ok: 'Desconectar', destructivo: true },
    );
    if (!seguro) return;
    decirHecho(await desconectarGoogle(), 'Google Calendar desconectado');
  }

  return (
    <Pantalla conTabs>
      <CabeceraVolver titulo="Google Calendar" sub="Las reuniones del comercial" />
      {cuenta === undefined ? (
        <SinDatos
          fallo={fallo}
          recargar={recargar}
          texto="No se ha podido saber si hay un calendario conectado."
          filas={2}
        />
      ) : (
        <View style={[e.tarjeta, { backgroundColor: (cuenta ? VERDE : VIOLETA).fondo }]}>
          <Rincon top={14} right={14}>
            <DibujoReunion ancho={68} />
          </Rincon>
          <Linea
            sf={cuenta ? 'checkmark.circle.fill' : 'calendar'}
            texto={cuenta ? 'Conectado' : 'Sin conectar'}
            color={(cuenta ? VERDE : VIOLETA).tinta}
            s={15}
            tamSf={16}
          />
          <Txt f="titulo" s={20} lh={26} style={e.nombre}>
            {cuenta ? cuenta.email : 'La cuenta del equipo'}
          </Txt>
          <Txt s={15} lh={21} c={C.dim4}>
            {cuenta
              ? 'Lo conecta uno de los socios una vez y vale para los dos: cada reunión que apuntéis, desde el móvil o desde la web, se crea en este calendario con su Meet.'
              : 'Conéctala con la cuenta de Google del equipo: las reuniones que apuntéis en el comercial se crearán en su calendario, con Meet e invitación.'}
          </Txt>
          {!cuenta && (
            <Boton
              texto={abriendo ? 'Abriendo Google…' : 'Conectar Google Calendar'}
              desactivado={abriendo}
              onPress={() => void conectar()}
            />
          )}
        </View>
      )}
      <Proximas />
      {!!cuenta && (
        <>
          <Txt s={14} lh={20} c={C.dim}>
            Si alguien no se presenta, se apunta «No show» desde la reunión o la ficha.
          </Txt>
          <View style={e.botones}>
            <Boton
              variante="blanco"
              texto="Cambiar de cuenta"
              desactivado={abriendo}
              style={e.boton}
              onPress={() => void conectar()}
            />
            <Boton variante="peligro" texto="Desconectar" style={e.boton} onPress={() => void desconectar()} />
          </View>
        </>
      )}
    </Pantalla>
  );
}

const CUANTAS = 5;

function Proximas() {
  const { datos } = useComercial();
  const ahora = useAhora();
  const proximas = (datos?.reuniones ?? [])
    .filter(({ estado, empieza }) => estado === 'pendiente' && Date.parse(empieza) >= inicioDia(ahora))
    .slice(0, CUANTAS);
  if (!proximas.length) return null;
  const nombreDe = (id: string) => titulo(datos?.lista.find(({ a }) => a.id === id)?.a.nombre ?? 'Autoescuela');
  return (
    <>
      <Seccion>Próximas reuniones</Seccion>
      <Grupo>
        {proximas.map(({ id, autoescuela_id, empieza, modo, google_evento }, i) => (
          <FilaGrupo key={id} ultima={i === proximas.length - 1}>
            <CajaSuave sf="calendar" fondo={VIOLETA.fondo} color={VIOLETA.tinta} />
            <View style={e.textos}>
              <Txt f="textoSemi">{nombreDe(autoescuela_id)}</Txt>
              <Txt s={14} c={C.dim}>
                {`${cuandoCorto(Date.parse(empieza), ahora)}, ${modo === 'meet' ? 'Meet' : 'en la autoescuela'}`}
                {!google_evento && ' (no está en Google)'}
              </Txt>
            </View>
          </FilaGrupo>
        ))}
      </Grupo>
    </>
  );
}

const e = StyleSheet.create({
  tarjeta: { gap: 8, padding: 18, borderRadius: R.xl },
  nombre: { paddingRight: 90 },
  botones: { flexDirection: 'row', gap: 12 },
  boton: { flex: 1, paddingHorizontal: 12 },
  textos: { flex: 1, gap: 2 },
});
