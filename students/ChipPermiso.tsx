import { StyleSheet, View } from 'react-native';
import { clasePermiso, COLOR_GRUPO, grupoDe } from '@/catalogue/permisos';
import { Sf } from '@/ui/Sf';
import { Txt } from '@/ui/texto/Txt';
import { R } from '@/ui/tokens';
import { ICONO } from './permisos';

/** A licence class in the colour of its kind of vehicle. */
export function ChipPermiso({ permiso, grande }: { permiso?: string | null; grande?: boolean }) {
  const clase = clasePermiso(permiso);
  const grupo = grupoDe(clase);
  const color = COLOR_GRUPO[grupo];
  return (
    <View
      accessible
      role="img"
      aria-label={`Permiso ${clase}`}
      style={[e.chip, { backgroundColor: `${color}1F`, borderColor: `${color}55` }]}
    >
      <Sf name={ICONO[grupo]} size={grande ? 16 : 13} color={color} />
      <Txt f="textoSemi" s={grande ? 14 : 12.5} c={color}>
        {clase}
      </Txt>
    </View>
  );
}

const e = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingVertical: 3,
    paddingHorizontal: 9,
    borderWidth: 1,
    borderRadius: R.pill,
  },
});
