import { View } from 'react-native';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { EnlacesLegales } from './EnlacesLegales';
import { versionApp } from './version';

/** Ends the profile of everybody. */
export function PieVersion() {
  return (
    <View style={{ gap: 14 }}>
      <EnlacesLegales />
      <Txt s={12.5} c={C.dim} centrado>
        {`Velmora ${versionApp()}`}
      </Txt>
    </View>
  );
}
