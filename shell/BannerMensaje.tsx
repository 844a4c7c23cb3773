import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { avisoMensaje, type AvisoMensaje } from '@/core/chat';
import { PROPIO } from '@/core/memoria';
import { dibujo } from '@/device/dibujo';
import { misChats } from '@/messaging/chats';
import { Avatar } from '@/ui/etiquetas/Avatar';
import { Cristal } from '@/ui/tarjetas/Cristal';
import { iniciales } from '@/ui/texto/nombres';
import { Txt } from '@/ui/texto/Txt';
import { C, R } from '@/ui/tokens';
import { abrirConversacion } from './conversacion';

const A_LA_VISTA = 4000;
const useNativeDriver = dibujo.animacionNativa;

/** Announces a new message above the screens. A tap opens its conversation. */
export function BannerMensaje({ esAlumno }: { esAlumno: boolean }) {
  const { top } = useSafeAreaInsets();
  const [aviso, ponerAviso] = useState<AvisoMensaje | null>(null);
  const [presencia] = useState(() => new Animated.Value(0));
  const retirada = useRef<ReturnType<typeof setTimeout>>(undefined);

  function retirar() {
    clearTimeout(retirada.current);
    Animated.timing(presencia, { toValue: 0, duration: 200, useNativeDriver }).start(({ finished }) => {
      if (finished) ponerAviso(null); // else another message came during the fade
    });
  }
  const mostrar = useEffectEvent((nuevo: AvisoMensaje) => {
    ponerAviso(nuevo);
    void misChats.recargar(PROPIO); // there is one more to read
    Animated.spring(presencia, { toValue: 1, speed: 18, bounciness: 6, useNativeDriver }).start();
    clearTimeout(retirada.current);
    retirada.current = setTimeout(retirar, A_LA_VISTA);
  });
  useEffect(() => {
    const quitar = avisoMensaje.suscribir(mostrar);
    return () => {
      quitar();
      clearTimeout(retirada.current);
    };
  }, []);

  if (!aviso) return null;
  const { de, al, nombre, texto } = aviso;
  const translateY = presencia.interpolate({ inputRange: [0, 1], outputRange: [-30, 0] });
  return (
    <Animated.View style={[e.capa, { top: top + 6, opacity: presencia, transform: [{ translateY }] }]}>
      <Pressable
        role="button"
        aria-label={`Mensaje de ${nombre}: ${texto}. Toca para abrir.`}
        onPress={() => {
          retirar();
          abrirConversacion(aviso, esAlumno);
        }}
        style={({ pressed }) => pressed && { opacity: 0.85 }}
      >
        <Cristal solido style={e.tarjeta}>
          <Avatar id={esAlumno ? de : al} texto={iniciales(nombre)} tam={40} />
          <View style={e.textos}>
            <Txt f="textoSemi" s={15.5} numberOfLines={1}>
              {nombre}
            </Txt>
            <Txt s={14.5} c={C.dim2} numberOfLines={2}>
              {texto}
            </Txt>
          </View>
        </Cristal>
      </Pressable>
    </Animated.View>
  );
}

const e = StyleSheet.create({
  capa: { position: 'absolute', left: 12, right: 12 },
  tarjeta: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12, borderRadius: R.tarjeta2 },
  textos: { flex: 1 },
});
