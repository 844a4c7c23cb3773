import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { invocar } from '@/account/cuentas';
import { type ProfesorDePanel, type ResumenEscuela } from '@/core/escuela';
import { useOcupado } from '@/core/ocupado';
import { primerNombre } from '@/core/texto';
import { Boton } from '@/ui/botones/Boton';
import { useVolver } from '@/ui/pantalla/volver';
import { contar } from '@/ui/texto/frases';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { CabeceraHoja } from '@/ui/ventanas/CabeceraHoja';
import { Hoja } from '@/ui/ventanas/Hoja';
import { avisar } from '@/ui/ventanas/peticiones';
import { toast } from '@/ui/ventanas/toast';

type Props = {
  p: ProfesorDePanel;
  otras: readonly ResumenEscuela[];
  /** Name of the school that the teacher would leave. */
  actual: string | undefined;
  onCambio: () => void;
};

/** Moves a teacher to another of the head's schools. Classes already given stay where they were sold. */
export function Mudanza({ p, otras, actual, onCambio }: Props) {
  const volver = useVolver();
  const [abierta, abrir] = useState(false);
  const [destino, elegir] = useState<ResumenEscuela | null>(null);
  const [ocupado, ocupar] = useOcupado();
  const { alumnos } = p;
  const pila = primerNombre(p.nombre);

  const mover = (conAlumnos: boolean) =>
    ocupar(async () => {
      if (!destino) return;
      const { datos, error } = await invocar<{ alumnos_movidos?: number; clases_atras?: number }>({
        accion: 'mover_profesor',
        profesor_id: p.profesor_id,
        autoescuela_id: destino.autoescuela_id,
        mover_alumnos: conAlumnos,
      });
      abrir(false);
      if (!datos) return toast(error || 'No se pudo mover', 'error');
      const movidos = conAlumnos && datos.alumnos_movidos;
      const hecho = movidos
        ? `${pila} y ${contar(movidos, 'alumno')} están en ${destino.nombre}`
        : `${pila} está en ${destino.nombre}`;
      if (datos.clases_atras) avisar(hecho, clasesAtras(datos.clases_atras));
      else toast(hecho);
      onCambio();
      volver();
    });

  return (
    <>
      <Boton
        variante="blanco"
        texto="Mover a otra autoescuela"
        onPress={() => {
          elegir(null);
          abrir(true);
        }}
      />
      <Hoja visible={abierta} ocupada={ocupado} onCerrar={() => abrir(false)}>
        {destino ? (
          <View style={e.hoja}>
            <CabeceraHoja titulo="Y sus alumnos, ¿qué?" />
            <Txt lh={22} c={C.dim4} centrado>
              {alumnos
                ? `${pila} lleva ${contar(alumnos, 'alumno')}. Las clases ya dadas no se mueven: se quedan contadas en la autoescuela que las vendió.`
                : `${pila} no tiene alumnos, así que solo se mueve él.`}
            </Txt>
            <Boton
              texto={ocupado ? 'Moviendo…' : alumnos ? 'Mover también a sus alumnos' : `Mover a ${destino.nombre}`}
              desactivado={ocupado}
              onPress={() => void mover(true)}
            />
            {alumnos > 0 && (
              <Boton
                variante="suave"
                texto={`Dejar sus alumnos en ${actual ?? 'su autoescuela'}`}
                desactivado={ocupado}
                onPress={() => void mover(false)}
              />
            )}
            <Boton variante="texto" texto="Atrás" desactivado={ocupado} onPress={() => elegir(null)} />
          </View>
        ) : (
          <View style={e.hoja}>
            <CabeceraHoja titulo={`Mover a ${pila}`} sub="¿A qué autoescuela?" />
            {otras.map((escuela) => (
              <Boton
                key={escuela.autoescuela_id}
                variante="suave"
                texto={escuela.nombre}
                onPress={() => elegir(escuela)}
              />
            ))}
            <Boton variante="texto" texto="Cancelar" onPress={() => abrir(false)} />
          </View>
        )}
      </Hoja>
    </>
  );
}

const clasesAtras = (clases: number) =>
  clases === 1
    ? 'Queda 1 clase suya en la agenda: dásela a otro profesor.'
    : `Quedan ${clases} clases suyas en la agenda: dáselas a otro profesor.`;

const e = StyleSheet.create({ hoja: { gap: 12 } });
