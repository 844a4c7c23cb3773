import { StyleSheet, View } from 'react-native';
import { habitosDe } from '@/catalogue/habitos';
import { IconoFaltaSistema } from '@/catalogue/IconoFaltaSistema';
import { type GrupoVehiculo } from '@/catalogue/permisos';
import { Punto } from '@/ui/etiquetas/Estado';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { Txt } from '@/ui/texto/Txt';
import { C, PUNTO_GRAVEDAD, R } from '@/ui/tokens';

export function Habitos({ vehiculo }: { vehiculo: GrupoVehiculo }) {
  return (
    <>
      <Txt s={15} lh={21} c={C.dim}>
        Conductas recurrentes sin punto exacto: la app las sigue de práctica en práctica. La propia DGT anota así la
        conducción eficiente una sola vez, al final de la prueba.
      </Txt>
      {habitosDe(vehiculo).map(({ codigo, nombre, detalle, gravedad, epigrafe }) => (
        <Tarjeta key={codigo} radio={R.tarjeta2} relleno={14} style={e.fila}>
          <IconoFaltaSistema codigo={codigo} size={36} radio={10} />
          <View style={e.textos}>
            <Txt f="textoSemi" lh={21}>
              {nombre}
            </Txt>
            <Txt s={14} lh={19} c={C.dim}>
              {detalle}
            </Txt>
          </View>
          <View style={e.gravedad}>
            <Punto color={PUNTO_GRAVEDAD[gravedad]} tam={9} />
            <Txt s={12} c={C.dim}>
              {epigrafe}
            </Txt>
          </View>
        </Tarjeta>
      ))}
    </>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  textos: { flex: 1, gap: 2 },
  gravedad: { alignItems: 'flex-end', gap: 5, maxWidth: 76 },
});
