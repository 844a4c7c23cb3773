import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { PermisoUbicacion } from '@/practice/dialogos/PermisoUbicacion';
import { coincideRuta } from '@/records/rutas';
import { Boton } from '@/ui/botones/Boton';
import { Buscador } from '@/ui/campos/Buscador';
import { IcoEstrella } from '@/ui/iconos';
import { FilaGrupo } from '@/ui/tarjetas/Grupo';
import { km } from '@/ui/texto/formato';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { Dialogo } from '@/ui/ventanas/Dialogo';
import { TituloVentana } from '@/ui/ventanas/Ventana';
import { type DialogosDeArranque } from './arranque';

export function DialogosArranque({ falta, cerrarFalta, peticion }: DialogosDeArranque) {
  return (
    <>
      <PermisoUbicacion falta={falta} onCerrar={cerrarFalta} />
      <Dialogo visible={!!peticion} onCerrar={() => peticion?.responder(null)}>
        {peticion && <Rutas {...peticion} />}
      </Dialogo>
    </>
  );
}

function Rutas({ rutas, responder }: NonNullable<DialogosDeArranque['peticion']>) {
  const [texto, ponerTexto] = useState('');
  const halladas = rutas.filter((ruta) => coincideRuta(ruta, texto));
  return (
    <>
      <TituloVentana>Tus rutas</TituloVentana>
      <Buscador
        plano
        aria-label="Buscar ruta"
        placeholder="Buscar ruta"
        value={texto}
        onChangeText={ponerTexto}
        style={e.ancho}
      />
      <ScrollView style={[e.ancho, e.lista]} keyboardShouldPersistTaps="handled" nestedScrollEnabled>
        {halladas.map((ruta, i) => (
          <FilaGrupo key={ruta.id} ultima={i === halladas.length - 1} onPress={() => responder(ruta)} style={e.ruta}>
            <IcoEstrella llena size={20} color={C.oro} />
            <View style={e.textos}>
              <Txt f="textoSemi" numberOfLines={2}>
                {ruta.nombre}
              </Txt>
              {!!ruta.profesor && (
                <Txt s={14} c={C.dim} numberOfLines={1}>
                  {ruta.profesor}
                </Txt>
              )}
            </View>
            <Txt s={14} c={C.dim}>{`${km(ruta.metros)} km`}</Txt>
          </FilaGrupo>
        ))}
        {!halladas.length && (
          <Txt s={15} c={C.dim} centrado style={e.nada}>
            {`Ninguna ruta con «${texto.trim()}»`}
          </Txt>
        )}
      </ScrollView>
      <Boton variante="texto" texto="Cancelar" onPress={() => responder(null)} />
    </>
  );
}

const e = StyleSheet.create({
  ancho: { alignSelf: 'stretch' },
  lista: { flexGrow: 0, maxHeight: 340 },
  ruta: { paddingHorizontal: 4 },
  textos: { flex: 1, gap: 1 },
  nada: { paddingVertical: 16 },
});
