import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Avatar } from '@/ui/etiquetas/Avatar';
import { Chapa } from '@/ui/etiquetas/Chapa';
import { FilaGrupo } from '@/ui/tarjetas/Grupo';
import { inicialesDe } from '@/ui/texto/nombres';
import { useMedidaLetra } from '@/ui/texto/medidaLetra';
import { Txt } from '@/ui/texto/Txt';

type Props = {
  id: string;
  nombre: string;
  /** In place of those of the name's first two words. */
  siglas?: string;
  /** Has left. */
  deBaja?: boolean;
  onPress?: () => void;
  ultima: boolean;
  /** Beside the name, or below it where there is no room. */
  marca?: ReactNode;
  /** At the right end. */
  derecha?: ReactNode;
  /** Below the name. */
  children?: ReactNode;
};

const ANCHO_NOMBRE = 115;

export function FilaPersona({ id, nombre, siglas, deBaja, onPress, ultima, marca, derecha, children }: Props) {
  const flexBasis = useMedidaLetra(ANCHO_NOMBRE);
  return (
    <FilaGrupo onPress={onPress} ultima={ultima} style={deBaja && e.deBaja}>
      <Avatar id={id} texto={siglas ?? inicialesDe(nombre)} tam={40} />
      <View style={e.cuerpo}>
        <View style={[e.textos, { flexBasis }]}>
          <Txt f="textoSemi" s={17}>
            {nombre}
          </Txt>
          {children}
        </View>
        {deBaja && <Chapa texto="Baja" />}
        {marca}
      </View>
      {derecha}
    </FilaGrupo>
  );
}

/** What somebody is, below the name. */
export const Papel = ({ c, children }: { c: string; children: string }) => (
  <Txt f="textoSemi" s={14} lh={19} c={c}>
    {children}
  </Txt>
);

const e = StyleSheet.create({
  deBaja: { opacity: 0.55 },
  cuerpo: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 14, rowGap: 6 },
  textos: { flexGrow: 1, flexShrink: 1, gap: 2 },
});
