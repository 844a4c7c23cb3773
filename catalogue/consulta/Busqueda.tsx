import { View } from 'react-native';
import { useBusqueda } from '@/ui/busqueda';
import { BuscadorLupa } from '@/ui/BuscadorLupa';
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
