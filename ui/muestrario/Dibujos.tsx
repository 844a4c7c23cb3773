import { StyleSheet, View } from 'react-native';
import { DibujoBirrete } from '@/ui/dibujos/DibujoBirrete';
import { DibujoBocadillos } from '@/ui/dibujos/DibujoBocadillos';
import { DibujoCalendario } from '@/ui/dibujos/DibujoCalendario';
import { DibujoCoche } from '@/ui/dibujos/DibujoCoche';
import { DibujoCredencial } from '@/ui/dibujos/DibujoCredencial';
import { DibujoDespertador } from '@/ui/dibujos/DibujoDespertador';
import { DibujoEmbudo } from '@/ui/dibujos/DibujoEmbudo';
import { DibujoGrafica } from '@/ui/dibujos/DibujoGrafica';
import { DibujoHabitos } from '@/ui/dibujos/DibujoHabitos';
import { DibujoReunion } from '@/ui/dibujos/DibujoReunion';
import { DibujoTelefono } from '@/ui/dibujos/DibujoTelefono';
import { R } from '@/ui/tokens';
import { Apartado } from './Apartado';

const DIBUJOS = [
  [DibujoCoche, '#FBEBDC'],
  [DibujoCalendario, '#E3EEFD'],
  [DibujoReunion, '#EAE9FB'],
  [DibujoDespertador, '#E3EEFD'],
  [DibujoCredencial, '#E2F2E7'],
  [DibujoGrafica, '#F1E6FB'],
  [DibujoBirrete, '#DFF2F6'],
  [DibujoBocadillos, '#FDECE6'],
  [DibujoHabitos, '#FFF1D6'],
  [DibujoTelefono, '#FCE8F0'],
  [DibujoEmbudo, '#DFF2F6'],
] as const;

export function Dibujos() {
  return (
    <Apartado titulo="Ilustraciones">
      <View style={e.fila}>
        {DIBUJOS.map(([Dibujo, fondo], i) => (
          <View key={i} style={[e.caja, { backgroundColor: fondo }]}>
            <Dibujo />
          </View>
        ))}
        <DibujoCoche ancho={62} />
        <DibujoCredencial ancho={22} />
      </View>
    </Apartado>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  caja: { padding: 12, borderRadius: R.xl },
});
