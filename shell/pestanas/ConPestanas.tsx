import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useIsFocused } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { C } from '@/ui/tokens';
import { TAPADO } from '@/ui/ventanas/cubierta';
import { Escudo } from '@/ui/ventanas/Escudo';
import { Barra, type Pestana } from './Barra';

/**
 * An area with our tab bar. Every route in the layout's folder is a screen of the area; those that `pestanas` names
 * have a tab, in this order, and the first of them is where the area opens.
 */
export function ConPestanas({ pestanas }: { pestanas: readonly Pestana[] }) {
  const delante = useIsFocused();
  return (
    <>
      <Tabs
        initialRouteName={pestanas[0]?.ruta}
        backBehavior="initialRoute"
        screenLayout={({ children }) => <PantallaPestana>{children}</PantallaPestana>}
        screenOptions={{ headerShown: false, sceneStyle: { backgroundColor: C.fondo } }}
        tabBar={({ state, navigation }) => <Barra pestanas={pestanas} state={state} navigation={navigation} />}
      />
      {/* The bar comes up where the screen before had its button: a second tap must not open a tab. */}
      {delante && <Escudo />}
    </>
  );
}

/**
 * The other tabs' screens lie behind the open one, where a keyboard would find them. On the phone only a view that never
 * collapses can be hidden without its maps and lists being taken out and put in again.
 */
function PantallaPestana({ children }: { children: ReactNode }) {
  const delante = useIsFocused();
  return (
    <View collapsable={false} {...(!delante && TAPADO)} style={e.pantalla}>
      {children}
    </View>
  );
}

const e = StyleSheet.create({ pantalla: { flex: 1 } });
