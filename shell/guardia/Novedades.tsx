import { ScrollView, StyleSheet, View } from 'react-native';
import { Boton } from '@/ui/botones/Boton';
import { CajaSuave } from '@/ui/IconoCaja';
import { Etiqueta, Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { Hoja } from '@/ui/ventanas/Hoja';
import { TituloVentana } from '@/ui/ventanas/Ventana';
import { type Novedad } from './novedadesPorVersion';

/** The sheet that tells what is new, while there is something to tell. */
export function Novedades({ notas, onCerrar }: { notas: readonly Novedad[]; onCerrar: () => void }) {
  return (
    <Hoja visible={notas.length > 0} onCerrar={onCerrar}>
      <View style={e.cabecera}>
        <Etiqueta>Novedades</Etiqueta>
        <TituloVentana s={24} lh={30}>
          {notas[0]?.titulo ?? 'Lo nuevo de Velmora'}
        </TituloVentana>
      </View>
      <ScrollView style={e.lista} contentContainerStyle={e.cosas} bounces={false}>
        {notas.flatMap(({ id, cosas }) =>
          cosas.map(({ sf, titulo, texto }) => (
            <View key={`${id} ${titulo}`} style={e.cosa}>
              <CajaSuave sf={sf} fondo={C.gris} color={C.azul} lado={40} />
              <View style={e.textos}>
                <Txt f="textoSemi">{titulo}</Txt>
                <Txt s={14.5} lh={20} c={C.dim}>
                  {texto}
                </Txt>
              </View>
            </View>
          )),
        )}
      </ScrollView>
      <Boton texto="Continuar" onPress={onCerrar} />
    </Hoja>
  );
}

const e = StyleSheet.create({
  cabecera: { alignItems: 'center', gap: 4, paddingTop: 6, paddingBottom: 14 },
  lista: { flexGrow: 0, marginBottom: 12 },
  cosas: { gap: 18, paddingBottom: 6 },
  cosa: { flexDirection: 'row', gap: 14 },
  textos: { flex: 1, gap: 2 },
});
