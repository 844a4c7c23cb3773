import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useOcupado } from '@/core/ocupado';
import { type TemaMapa, useTema } from '@/core/preferencias';
import { uuid } from '@/core/uuid';
import { guardarRuta } from '@/records/rutas';
import { BotonRedondo } from '@/ui/botones/BotonRedondo';
import { IcoCentrar, IcoEstrella, IcoLuna, IcoSatelite, IcoSenal, IcoSol } from '@/ui/iconos';
import { C } from '@/ui/tokens';
import { DialogoTexto } from '@/ui/ventanas/DialogoTexto';
import { decirHecho } from '@/ui/ventanas/toast';
import { type PropsResumen } from './tipos';

type Props = PropsResumen & {
  /** The route is kept among those of the school. */
  enRutas: boolean;
  onGuardada: () => void;
  /** Whether signs are drawn; null: there are none. */
  senales: boolean | null;
  onSenales: (visibles: boolean) => void;
  onEncuadrar: () => void;
};

/** The icon shows what a tap would bring. */
const SIGUIENTE: Record<TemaMapa, typeof IcoSol> = { dia: IcoLuna, noche: IcoSatelite, satelite: IcoSol };

/** The buttons of the map, and the star that keeps its route. */
export function MandosCalle({ clase, titulo, enRutas, onGuardada, senales, onSenales, onEncuadrar }: Props) {
  const [tema, alternarTema] = useTema();
  const Tema = SIGUIENTE[tema];
  const [dialogo, abrir] = useState(false);
  const [id, estrenar] = useState(uuid);
  const [guardando, ocupar] = useOcupado();

  const guardar = (nombre: string) =>
    ocupar(async () => {
      if (!decirHecho(await guardarRuta(id, nombre, clase), 'Ruta guardada en Rutas')) return;
      abrir(false);
      estrenar(uuid);
      onGuardada();
    });

  return (
    <View style={e.fila}>
      <BotonRedondo cristal solido tam={TAM} etiqueta="Guardar como ruta" onPress={() => abrir(true)}>
        <IcoEstrella size={21} llena={enRutas} color={enRutas ? C.oro : C.tinta} />
      </BotonRedondo>
      {senales !== null && (
        <BotonRedondo
          cristal
          solido
          tam={TAM}
          activo={senales}
          etiqueta="Ver las señales"
          onPress={() => onSenales(!senales)}
        >
          <IcoSenal size={21} color={senales ? '#FFFFFF' : C.tinta} />
        </BotonRedondo>
      )}
      <BotonRedondo cristal solido tam={TAM} etiqueta="Ver todo el recorrido" onPress={onEncuadrar}>
        <IcoCentrar size={21} />
      </BotonRedondo>
      <BotonRedondo cristal solido tam={TAM} etiqueta="Cambiar el estilo del mapa" onPress={alternarTema}>
        <Tema size={21} />
      </BotonRedondo>
      <DialogoTexto
        visible={dialogo}
        titulo="Guardar en Rutas"
        texto="Se guarda una copia del trazado en tu biblioteca, sin datos del alumno, para reutilizarla con quien quieras."
        valor={titulo}
        placeholder="Ruta avenida…"
        ocupado={guardando}
        onOk={guardar}
        onCerrar={() => abrir(false)}
      />
    </View>
  );
}

const TAM = 46;

const e = StyleSheet.create({
  /** In a row, for a column would stand on the route. */
  fila: { flexDirection: 'row', justifyContent: 'flex-end', gap: 10, marginBottom: 4, pointerEvents: 'box-none' },
});
