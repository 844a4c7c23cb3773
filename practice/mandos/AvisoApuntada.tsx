import { StyleSheet, View } from 'react-native';
import { IconoFaltaSistema } from '@/catalogue/IconoFaltaSistema';
import { dibujo } from '@/device/dibujo';
import { useOidoVoz } from '@/practice/voz/vozFaltas';
import { Boton } from '@/ui/botones/Boton';
import { IconoCaja } from '@/ui/IconoCaja';
import { Columna } from '@/ui/texto/Columna';
import { TextoCorto } from '@/ui/texto/TextoCorto';
import { Txt } from '@/ui/texto/Txt';
import { C, R, SOMBRA } from '@/ui/tokens';

type Props = {
  /** Code of the fault or of its block; empty when neither is known. */
  codigo: string;
  texto: string;
  /** Not on the map yet. */
  sinLugar?: boolean;
  /** The teacher is still saying which fault it was. */
  oyendo?: boolean;
  onDeshacer: () => void;
};

/** Confirms the fault that was just noted, with a way back. */
export function AvisoApuntada({ codigo, texto, sinLugar, oyendo, onDeshacer }: Props) {
  const oido = useOidoVoz();
  return (
    <View aria-live="polite" style={e.aviso}>
      {oyendo ? <IconoCaja sf="mic.fill" color={C.rojo} /> : <IconoFaltaSistema codigo={codigo} size={40} radio={12} />}
      <Columna ancho={100} style={[e.textos, dibujo.recipiente]}>
        <TextoCorto f="textoSemi" s={11} lh={14} ls={0.5} c={C.rojoTexto}>
          {oyendo ? 'APUNTADA, TE OIGO' : sinLugar ? 'APUNTADA' : 'APUNTADA EN EL MAPA'}
        </TextoCorto>
        <Txt f="textoSemi" s={18} lh={21} numberOfLines={2} maxFontSizeMultiplier={1.2}>
          {oyendo ? (oido ? `«${oido}»` : 'Di cuál…') : texto}
        </Txt>
      </Columna>
      <Boton compacto variante="suave" texto="Deshacer" onPress={onDeshacer} style={e.deshacer} />
    </View>
  );
}

const e = StyleSheet.create({
  aviso: {
    flexDirection: 'row',
    flexWrap: 'wrap', // large texts
    alignItems: 'center',
    alignContent: 'center',
    justifyContent: 'flex-end',
    gap: 10,
    minHeight: 74,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: R.tarjeta2,
    backgroundColor: C.superficie,
    ...SOMBRA.flotante2,
  },
  textos: { gap: 1 },
  deshacer: { paddingHorizontal: 14 },
});
