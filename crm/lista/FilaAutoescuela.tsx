import { Pressable, StyleSheet, View } from 'react-native';
import { llamar } from '@/crm/llamar';
import { telefonos } from '@/crm/modelo/contactos';
import { cuandoCorto } from '@/crm/modelo/cuando';
import { estadoInfo } from '@/crm/modelo/estados';
import { type FichaCRM, titulo } from '@/crm/modelo/fichas';
import { PuntoEstado } from '@/crm/PuntoEstado';
import { VERDE } from '@/crm/tintes';
import { BotonRedondo } from '@/ui/botones/BotonRedondo';
import { Capsula } from '@/ui/etiquetas/Capsula';
import { Sf } from '@/ui/Sf';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';

type Props = { f: FichaCRM; onPress: () => void; ahora: number };

/** A prospect, and the number to call: a mobile phone if there is one. */
export function FilaAutoescuela({ f, onPress, ahora }: Props) {
  const { a } = f;
  const suyos = telefonos(f);
  const movil = suyos.find((telefono) => telefono.movil);
  const telefono = movil ?? suyos[0];
  const nombre = titulo(a.nombre);
  return (
    <Tarjeta relleno={0} style={e.fila}>
      <Pressable
        role="button"
        aria-label={nombre}
        onPress={onPress}
        style={({ pressed }) => [e.textos, pressed && { opacity: 0.6 }]}
      >
        <Txt f="tituloSemi" s={17} lh={22}>
          {nombre}
        </Txt>
        <Txt s={14} lh={19} c={C.dim}>
          {titulo(a.municipio || a.provincia)}
        </Txt>
        <View style={e.estado}>
          <PuntoEstado k={a.estado} />
          <Txt f="textoSemi" s={14}>
            {estadoInfo(a.estado).t}
          </Txt>
          {!!a.proxima && (
            <Txt s={14} c={C.dim}>
              {cuandoCorto(Date.parse(a.proxima), ahora)}
            </Txt>
          )}
          {movil && <Capsula texto="Móvil" color={VERDE.tinta} fondo={VERDE.fondo} />}
        </View>
      </Pressable>
      {telefono && (
        <BotonRedondo
          plano
          tam={44}
          etiqueta={`Llamar a ${nombre}`}
          style={e.llamar}
          onPress={() => void llamar(telefono.numero)}
        >
          <Sf name="phone.fill" size={20} color={VERDE.tinta} />
        </BotonRedondo>
      )}
    </Tarjeta>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', alignItems: 'center' },
  textos: { flex: 1, gap: 2, paddingVertical: 14, paddingLeft: 18, paddingRight: 12 },
  estado: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 7, rowGap: 4, marginTop: 3 },
  llamar: { marginRight: 16, backgroundColor: VERDE.fondo },
});
