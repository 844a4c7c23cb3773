import { useState } from 'react';
import { type HuecoReservable } from '@/core/agenda';
import { useAhora } from '@/core/ahora';
import { useCarga } from '@/core/carga';
import { useDemo } from '@/core/demo';
import { inicioDia, inicioMes, sumarDias } from '@/core/fechas';
import { useAlVolver } from '@/core/foco';
import { PROPIO, useMemoria } from '@/core/memoria';
import { miFicha, type MiFichaAlumno, profesoresDe } from '@/core/miFicha';
import { useOcupado } from '@/core/ocupado';
import { Boton } from '@/ui/botones/Boton';
import { CabeceraRaiz } from '@/ui/pantalla/CabeceraRaiz';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { SinDatos } from '@/ui/tarjetas/SinDatos';
import { Vacio } from '@/ui/tarjetas/Vacio';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { Zona } from '@/ui/tutorial/Zona';
import { Dialogo } from '@/ui/ventanas/Dialogo';
import { avisar } from '@/ui/ventanas/peticiones';
import { TituloVentana } from '@/ui/ventanas/Ventana';
import { Calendario } from './Calendario';
import { DatosClase } from './DatosClase';
import { HorasDelDia } from './HorasDelDia';
import { Profesores } from './Profesores';
import { reglasDe, textoReglas } from './reglas';
import { anadirAlCalendario, misHuecos, reservar } from './reservas';

/** Where a student books classes in a teacher's free hours. */
export function Reservar() {
  const { datos: ficha, fallo, recargar } = useMemoria(miFicha, PROPIO);
  useAlVolver(recargar);
  return (
    <Pantalla conTabs>
      <CabeceraRaiz titulo="Reservar" ayuda="reservar" />
      {ficha?.modulos?.reservas ? (
        <Reservas ficha={ficha} alReservar={recargar} />
      ) : ficha === undefined ? (
        <SinDatos fallo={fallo} recargar={recargar} />
      ) : (
        <Vacio texto="Tu autoescuela todavía no tiene activadas las reservas desde la app. Pídele tus clases como siempre." />
      )}
    </Pantalla>
  );
}

function Reservas({ ficha, alReservar }: { ficha: MiFichaAlumno; alReservar: () => void }) {
  const ahora = useAhora();
  const { muestras, huecoElegido } = useDemo();
  const reglas = reglasDe({ reservas: ficha.reglas });
  const hasta = sumarDias(inicioDia(ahora), reglas.dias_vista + 1);
  const profesores = profesoresDe(ficha);

  const [mes, irA] = useState(inicioMes(ahora));
  const [profesor, conQuien] = useState<string | null>(null);
  const [diaElegido, elegirDia] = useState<number | null>(null);
  const [pulsada, elegir] = useState<HuecoReservable | null>(null);
  const [confirmando, preguntar] = useState(false);
  const [reservada, ensenar] = useState<HuecoReservable | null>(null);
  const [reservando, ocupar] = useOcupado();

  const carga = useCarga(
    () => misHuecos(Math.max(mes, Date.now()), inicioMes(mes, 1), profesor),
    [mes, profesor, !!muestras],
  );
  useAlVolver(carga.recargar); // others book too
  const { datos: huecos, recargar } = carga;

  const primero = huecos?.[0] ? inicioDia(Date.parse(huecos[0].inicio)) : null;
  const dia = diaElegido !== null && inicioMes(diaElegido) === mes ? diaElegido : primero;
  const horas = (huecos ?? []).filter(({ inicio }) => inicioDia(Date.parse(inicio)) === dia);
  const elegida = muestras ? (huecoElegido ? (horas[0] ?? null) : null) : pulsada;

  const hacer = () =>
    ocupar(async () => {
      if (!elegida) return;
      const fallo = await reservar(elegida);
      preguntar(false);
      recargar();
      if (fallo !== null) return avisar('No se ha podido reservar', fallo);
      ensenar(elegida);
      elegir(null);
      alReservar();
    });

  const nombre = (profesores.find(({ id }) => id === profesor) ?? (profesores.length === 1 ? profesores[0] : null))
    ?.nombre;
  const quien = nombre
    ? `${nombre.split(' ')[0]} no tiene`
    : profesores.length > 1
      ? 'Tus profesores no tienen'
      : 'Tu profesor no tiene';

  return (
    <>
      <Profesores
        profesores={profesores}
        elegido={profesor}
        onElegir={(id) => {
          conQuien(id);
          elegir(null);
        }}
      />
      <Calendario
        mes={mes}
        onMes={(otro) => {
          irA(otro);
          elegir(null);
        }}
        dia={dia}
        onDia={(otro) => {
          elegirDia(otro);
          elegir(null);
        }}
        huecos={huecos ?? []}
        ahora={ahora}
        hasta={hasta}
      />
      {!huecos ? (
        <SinDatos fallo={carga.fallo} recargar={recargar} filas={1} />
      ) : dia === null ? (
        <Vacio texto={`${quien} huecos libres este mes.${inicioMes(mes, 1) < hasta ? ' Mira el siguiente.' : ''}`} />
      ) : (
        <HorasDelDia
          dia={dia}
          horas={horas}
          elegida={elegida}
          onElegir={elegir}
          conProfesor={profesores.length > 1 && !profesor}
          onReservar={() => preguntar(true)}
        />
      )}
      <Zona id="reservar.reglas">
        <Txt s={14} lh={20} c={C.dim}>
          {textoReglas(reglas)}
        </Txt>
      </Zona>

      <Dialogo
        visible={confirmando && !!elegida}
        onCerrar={() => reservando || preguntar(false)}
        pie={
          <>
            <Boton
              texto={reservando ? 'Reservando…' : 'Reservar'}
              desactivado={reservando}
              onPress={() => void hacer()}
            />
            <Boton variante="texto" texto="Cancelar" desactivado={reservando} onPress={() => preguntar(false)} />
          </>
        }
      >
        <TituloVentana>¿Reservar esta clase?</TituloVentana>
        {elegida && <DatosClase hueco={elegida} />}
      </Dialogo>
      <Dialogo
        visible={!!reservada}
        onCerrar={() => ensenar(null)}
        pie={
          <>
            <Boton
              texto="Añadir a mi calendario"
              onPress={() => {
                ensenar(null);
                if (reservada) void anadirAlCalendario(reservada, ficha.autoescuela);
              }}
            />
            <Boton variante="texto" texto="Listo" onPress={() => ensenar(null)} />
          </>
        }
      >
        <TituloVentana>Clase reservada</TituloVentana>
        {reservada && <DatosClase hueco={reservada} />}
        <Txt s={15} lh={21} c={C.dim}>
          La tienes en «Clases», donde también puedes anularla.
        </Txt>
      </Dialogo>
    </>
  );
}
