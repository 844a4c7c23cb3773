import {
  createContext,
  memo,
  type ReactNode,
  use,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Animated, Modal, StyleSheet, View } from 'react-native';
import { dibujo } from '@/device/dibujo';
import { Ocupada } from '@/ui/campos/Entrada';
import { useAlturaTeclado } from '@/ui/campos/teclado';
import { Txt, type PropsTxt } from '@/ui/texto/Txt';
import { useCapa } from './capas';
import { TAPADO, useCubierta } from './cubierta';
import { Escudo } from './Escudo';
import { ToastHost } from './ToastHost';

const FUNDIDO = 200;
const useNativeDriver = dibujo.animacionNativa;

type Props = {
  visible: boolean;
  /** Asked for by the system's back, Escape and a tap beside the content. The caller turns `visible` off. */
  onCerrar: () => void;
  /** Something is being saved that closing would not stop: the window stays until that is done, its fields as they are. */
  ocupada?: boolean;
  /** Colour behind the content. */
  fondo: string;
  /** Where the content stands in the space that the keyboard leaves. */
  sitio?: 'abajo' | 'centro' | 'entero';
  /** It interrupts the person, who has to answer. */
  pregunta?: boolean;
  /** It belongs to whatever covers the app, and lies above it. */
  sobreCubierta?: boolean;
  children: ReactNode;
};

/**
 * A window above the whole app: every sheet, dialog and full-screen view that is not a route is one. It exists only
 * while it shows, for a window that waits unseen would keep its old place in the stack.
 */
export function Ventana({ visible, ...resto }: Props) {
  const [estado, ponerEstado] = useState({ visible: false, presente: false, apertura: 0 });
  if (visible !== estado.visible)
    ponerEstado({ visible, presente: true, apertura: estado.apertura + (visible ? 1 : 0) });
  if (!estado.presente) return null;
  // Opened again while it still fades, it is a new window, above all others and with its state afresh.
  return (
    <Marco
      key={estado.apertura}
      visible={visible}
      alSalir={() => ponerEstado((ahora) => (ahora.visible ? ahora : { ...ahora, presente: false }))}
      {...resto}
    />
  );
}

function Marco({
  visible,
  onCerrar,
  ocupada = false,
  fondo,
  sitio = 'entero',
  pregunta,
  sobreCubierta,
  children,
  alSalir,
}: Props & { alSalir: () => void }) {
  const id = useId();
  const teclado = useAlturaTeclado();
  const deLaApp = useCubierta();
  const cubierta = sobreCubierta ? null : deLaApp;
  const [opacity] = useState(() => new Animated.Value(0));
  const salir = useEffectEvent(alSalir);
  const marco = useRef<View>(null);
  useCapa(id, visible);
  useLayoutEffect(() => dibujo.tomarFoco(marco.current), []);
  useEffect(() => {
    Animated.timing(opacity, { toValue: visible ? 1 : 0, duration: FUNDIDO, useNativeDriver }).start(({ finished }) => {
      if (finished && !visible) salir();
    });
  }, [visible, opacity]);

  const pedirCierre = () => {
    if (visible && !cubierta && !ocupada) onCerrar();
  };
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={pedirCierre}
      {...(pregunta ? { 'aria-label': 'Velmora' } : { 'aria-labelledby': id })}
    >
      <Animated.View
        ref={marco}
        {...(pregunta && { role: 'alertdialog', 'aria-labelledby': id })}
        {...((cubierta || !visible) && TAPADO)}
        style={[
          e.marco,
          sitio !== 'entero' && e[sitio],
          { opacity, backgroundColor: fondo, paddingBottom: teclado, pointerEvents: visible ? 'auto' : 'none' },
        ]}
      >
        <View style={StyleSheet.absoluteFill} onStartShouldSetResponder={() => true} onResponderRelease={pedirCierre} />
        <IdTitulo value={id}>
          <Ocupada value={ocupada}>
            <Quieto activo={visible}>{children}</Quieto>
          </Ocupada>
        </IdTitulo>
        <Escudo />
      </Animated.View>
      <ToastHost capa={id} />
      {cubierta}
    </Modal>
  );
}

/** While the window fades out it shows what it last showed, though its caller has already let go of the data. */
const Quieto = memo(
  ({ children }: { activo: boolean; children: ReactNode }) => children,
  (_, ahora) => !ahora.activo,
);
Quieto.displayName = 'Quieto';

const IdTitulo = createContext<string | undefined>(undefined);

/** The title of a window, which is also the window's spoken name. */
export function TituloVentana(props: PropsTxt) {
  return <Txt id={use(IdTitulo)} role="heading" f="titulo" s={20} centrado {...props} />;
}

const e = StyleSheet.create({
  marco: { flex: 1 },
  abajo: { justifyContent: 'flex-end' },
  centro: { justifyContent: 'center', alignItems: 'center' },
});
