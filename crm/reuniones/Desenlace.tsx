import { StyleSheet, View } from 'react-native';
import { useOcupado } from '@/core/ocupado';
import { cerrarReunion, releer } from '@/crm/datos';
import { type ReunionCRM } from '@/crm/modelo/reuniones';
import { Boton } from '@/ui/botones/Boton';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { decirHecho } from '@/ui/ventanas/toast';

/** Asks what became of a meeting that is over. */
export function Desenlace({ reunion }: { reunion: ReunionCRM }) {
  const [ocupado, ocupar] = useOcupado();
  const cerrar = (como: 'hecha' | 'no_show') =>
    ocupar(async () => {
      decirHecho(await cerrarReunion(reunion, como), como === 'hecha' ? 'Reunión hecha' : 'Apuntado: no show');
      await releer(reunion.autoescuela_id); // somebody else may have answered
    });
  return (
    <View style={e.caja}>
      <Txt f="textoSemi" s={15} c={C.ambarTexto}>
        Ya ha pasado: ¿vinieron?
      </Txt>
      <View style={e.botones}>
        <Boton
          variante="blanco"
          compacto
          texto="Se hizo"
          desactivado={ocupado}
          style={e.boton}
          onPress={() => void cerrar('hecha')}
        />
        <Boton
          variante="blanco"
          compacto
          texto="No show"
          desactivado={ocupado}
          style={e.boton}
          onPress={() => void cerrar('no_show')}
        />
      </View>
    </View>
  );
}

const e = StyleSheet.create({
  caja: { gap: 8 },
  botones: { flexDirection: 'row', gap: 10 },
  boton: { flex: 1, paddingHorizontal: 10 },
});
