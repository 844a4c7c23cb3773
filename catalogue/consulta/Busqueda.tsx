import { View } from 'react-native';
import { BuscadorLupa } from '@/ui/campos/BuscadorLupa';
import { useBusqueda } from '@/ui/campos/busqueda';
import { useZonaTutorial } from '@/ui/tutorial/useZonaTutorial';

export function Busqueda({ inicial, onBuscar }: { inicial: string; onBuscar: (texto: string) => void }) {
  const [texto, ponerTexto] = useBusqueda(onBuscar, inicial);
  const zona = useZonaTutorial('criterios.buscador');
  return (
    <View ref={zona} collapsable={false}>
      <BuscadorLupa value={texto} onChangeText={ponerTexto} placeholder="Buscar: stop, glorieta, velocidad…" />
    </View>
  );
}
