import { Tabs } from 'expo-router/js-tabs';
import { C } from '@/ui/tokens';
import { Barra, type Pestana } from './Barra';

/**
 * An area with our tab bar. Every route in the layout's folder is a screen of the area; those that `pestanas` names
 * have a tab, in this order, and the first of them is where the area opens.
 */
export function ConPestanas({ pestanas }: { pestanas: readonly Pestana[] }) {
  return (
    <Tabs
      initialRouteName={pestanas[0]?.ruta}
      backBehavior="initialRoute"
      screenOptions={{ headerShown: false, sceneStyle: { backgroundColor: C.fondo } }}
      tabBar={({ state, navigation }) => <Barra pestanas={pestanas} state={state} navigation={navigation} />}
    />
  );
}
