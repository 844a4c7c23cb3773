import { View } from 'react-native';
import { type CuentaDeOficina } from '@/core/escuela';
import { fechaCortaES } from '@/core/fechas';
import { IconoCaja } from '@/ui/IconoCaja';
import { FilaGrupo, Grupo } from '@/ui/tarjetas/Grupo';
import { Txt } from '@/ui/texto/Txt';
import { COLOR_GESTION, PIZARRA } from '@/ui/tintes';
import { C } from '@/ui/tokens';

function estadoDe({ existe, usuario, activa, ultimaEntrada }: CuentaDeOficina): string {
  const quien = usuario || 'Oficina';
  if (!existe) return 'Sin cuenta: la crea Velmora';
  if (!activa) return `${quien}, desactivada`;
  return ultimaEntrada ? `${quien}, entró el ${fechaCortaES(ultimaEntrada)}` : `${quien}, aún no ha entrado`;
}

/** The account of a school's office. */
export const FilaOficina = ({ o }: { o: CuentaDeOficina }) => (
  <Grupo>
    <FilaGrupo ultima>
      <IconoCaja sf="building.2" color={COLOR_GESTION.oficina} />
      <View style={{ flex: 1, gap: 2 }}>
        <Txt f="textoSemi" s={17}>
          Oficina
        </Txt>
        <Txt s={14} lh={19} c={o.activa && o.ultimaEntrada ? PIZARRA : C.ambarTexto}>
          {estadoDe(o)}
        </Txt>
      </View>
    </FilaGrupo>
  </Grupo>
);
