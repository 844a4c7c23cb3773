import { useState } from 'react';
import { View } from 'react-native';
import { AGENDA_CAMBIADA, guardarHueco } from '@/agenda/datos/escritura';
import { leerFranja } from '@/agenda/datos/franjas';
import { HoraDeEspana } from '@/agenda/HoraDeEspana';
import { type Tramo } from '@/agenda/modelo/tramos';
import { puedeCoincidir } from '@/agenda/poner/examenes';
import { type Franja } from '@/core/agenda';
import { leerHora, reparoHoras } from '@/core/escrito';
import { deYmdES, fechaLargaES, horaES, ymdES } from '@/core/fechas';
import { type Ocupar, useOcupado } from '@/core/ocupado';
import { conMayuscula } from '@/core/texto';
import { alDia, otroHaCambiado, trasEnviar } from '@/core/visto';
import { Boton } from '@/ui/botones/Boton';
import { Fila } from '@/ui/campos/Fila';
import { FormaTarjeta } from '@/ui/campos/FormaTarjeta';
import { Aviso } from '@/ui/tarjetas/Aviso';
import { CabeceraHoja } from '@/ui/ventanas/CabeceraHoja';
import { Hoja } from '@/ui/ventanas/Hoja';
import { toast } from '@/ui/ventanas/toast';

type Props = {
  /** The slot that gets other hours. The sheet shows while there is one. */
  modo: Readonly<{ tipo: 'cambiar'; f: Franja }> | null;
  aid: string;
  /** Whose agenda it is. */
  yo: string;
  onCerrar: (cambiada: boolean) => void;
  /** Somebody else has changed the slot since it was read. */
  onConflicto: () => void;
};

/** New hours for a slot, on its day. */
export function HojaAgendaPropia({ modo, onCerrar, ...resto }: Props) {
  const [guardando, ocupar] = useOcupado();
  return (
    <Hoja visible={modo !== null} onCerrar={() => onCerrar(false)} ocupada={guardando}>
      {modo && <Horas f={modo.f} guardando={guardando} ocupar={ocupar} onCerrar={onCerrar} {...resto} />}
    </Hoja>
  );
}

type PropsHoras = Omit<Props, 'modo'> & { f: Franja; guardando: boolean; ocupar: Ocupar };

function Horas({ f: pulsada, aid, yo, guardando, ocupar, onCerrar, onConflicto }: PropsHoras) {
  const [f, mostrar] = useState(pulsada);
  const [escrito, escribir] = useState(() => horasDe(f));
  const [fallo, ponerFallo] = useState<string | null>(null);

  async function mostrarComoEsta() {
    onConflicto();
    const actual = await leerFranja(f.id);
    if (!actual) return;
    mostrar(actual);
    const deOtro = actual.alumno_id && otroHaCambiado(f, actual, 'alumno_id', 'inicio', 'fin');
    escribir(deOtro ? horasDe(actual) : alDia(f.id, horasDe(f), escrito, horasDe(actual)));
  }
  async function guardar() {
    const horas = leerHoras(f, escrito);
    ponerFallo(typeof horas === 'string' ? horas : null);
    if (typeof horas === 'string' || (f.alumno_id && !(await puedeCoincidir(aid, yo, horas)))) return;
    const error = trasEnviar(f.id, horas, await guardarHueco(aid, { id: f.id, version: f.actualizado_en, ...horas }));
    ponerFallo(error);
    if (error === AGENDA_CAMBIADA) await mostrarComoEsta();
    if (error !== null) return;
    toast('Hora cambiada');
    onCerrar(true);
  }

  return (
    <View style={{ gap: 14 }}>
      <CabeceraHoja
        titulo={f.alumno_id ? 'Cambiar la hora de la clase' : 'Cambiar el hueco'}
        sub={conMayuscula(fechaLargaES(f.inicio))}
      />
      <FormaTarjeta>
        <Fila
          etiqueta="De"
          placeholder="9:00"
          keyboardType="numbers-and-punctuation"
          value={escrito.desde}
          onChangeText={(desde) => escribir({ ...escrito, desde })}
        />
        <Fila
          etiqueta="A"
          placeholder="9:45"
          keyboardType="numbers-and-punctuation"
          value={escrito.hasta}
          onChangeText={(hasta) => escribir({ ...escrito, hasta })}
          ultima
        />
      </FormaTarjeta>
      <HoraDeEspana />
      {fallo !== null && <Aviso grave texto={fallo} />}
      <Boton texto={guardando ? 'Guardando…' : 'Guardar'} desactivado={guardando} onPress={() => ocupar(guardar)} />
    </View>
  );
}

const horasDe = ({ inicio, fin }: Tramo) => ({ desde: horaES(inicio), hasta: horaES(fin) });

/** On the slot's day; or what is wrong with them. */
function leerHoras({ inicio }: Franja, { desde, hasta }: ReturnType<typeof horasDe>): Tramo | string {
  const enSuDia = (escrita: string) => deYmdES(ymdES(inicio), leerHora(escrita) ?? 0);
  return reparoHoras(desde, hasta) ?? { inicio: enSuDia(desde), fin: enSuDia(hasta) };
}
