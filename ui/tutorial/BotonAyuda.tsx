import { Pressable, StyleSheet } from 'react-native';
import { Holgura } from '@/ui/Holgura';
import { Sf } from '@/ui/Sf';
import { C } from '@/ui/tokens';
import { vibrar } from '@/ui/vibrar';
import { type ClaveAyuda, pedirTutorial } from './peticion';
import { useZonaTutorial } from './useZonaTutorial';

/** Has the screen explained step by step. */
export function BotonAyuda({ pantalla }: { pantalla: ClaveAyuda }) {
  const zona = useZonaTutorial(`ayuda.${pantalla}`);
  const pedir = () => {
    vibrar();
    pedirTutorial.emitir({ primera: false, pantalla });
  };
  return (
    <Pressable
      ref={zona}
      role="button"
      aria-label="Cómo funciona esta pantalla"
      onPress={pedir}
      style={({ pressed }) => [e.circulo, pressed && { opacity: 0.7 }]}
    >
      <Holgura n={6} />
      <Sf name="questionmark" size={18} color={C.azul} />
    </Pressable>
  );
}

const e = StyleSheet.create({
  circulo: {
    width: 40,
    height: 40,
    flexShrink: 0,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: C.azulSuave,
  },
});
