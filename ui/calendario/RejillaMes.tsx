import { type ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { inicioDia, inicioMes, partes, semanasDelMes } from '@/core/fechas';
import { TextoCorto } from '@/ui/texto/TextoCorto';
import { type TinteApartado } from '@/ui/tintes';
import { C } from '@/ui/tokens';
import { Iniciales } from './Iniciales';

/** What its caller says of a day. */
export type DiaDeMes = Readonly<{
  /** Its spoken name. */
  etiqueta: string;
  /** Below the number. */
  marca?: ReactNode;
  tachado?: boolean;
  apagado?: boolean;
  /** Its number lies on white, for a month on a tinted ground. */
  claro?: boolean;
  /** Nothing happens there. */
  desactivado?: boolean;
}>;

type Props = {
  /** Any instant of the month. */
  mes: number;
  ahora: number;
  tinte: TinteApartado;
  /** Where one day is chosen: its first instant. Its square is filled, and today has a ring. */
  elegido?: number | null;
  /** The days that the month's weeks have of others. Without it their places stay empty. */
  conVecinos?: boolean;
  dia: (dia: number, vecino: boolean) => DiaDeMes;
  onDia: (dia: number) => void;
};

/** A month of Spain's calendar, week by week from Monday. */
export function RejillaMes({ mes, ahora, tinte, elegido, conVecinos, dia: describir, onDia }: Props) {
  const este = inicioMes(mes);
  const hoy = inicioDia(ahora);
  return (
    <View>
      <Iniciales color={tinte.texto} />
      {semanasDelMes(mes).map((semana) => (
        <View key={semana[0]} style={e.fila}>
          {semana.map((dia) => {
            const vecino = inicioMes(dia) !== este;
            if (vecino && !conVecinos) return <View key={dia} style={e.dia} />;
            return (
              <Dia
                key={dia}
                numero={partes(dia).d}
                tinte={tinte}
                vecino={vecino}
                hoy={dia === hoy}
                elegido={dia === elegido}
                conEleccion={elegido !== undefined}
                onPress={() => onDia(dia)}
                {...describir(dia, vecino)}
              />
            );
          })}
        </View>
      ))}
    </View>
  );
}

type PropsDia = DiaDeMes & {
  numero: number;
  tinte: TinteApartado;
  vecino: boolean;
  hoy: boolean;
  elegido: boolean;
  conEleccion: boolean;
  onPress: () => void;
};

function Dia({ numero, tinte, vecino, hoy, elegido, conEleccion, onPress, ...dia }: PropsDia) {
  const lleno = elegido || (hoy && !conEleccion);
  const color = lleno ? '#FFFFFF' : vecino ? C.dim3 : dia.tachado || dia.apagado ? C.dim2 : C.tinta;
  return (
    <Pressable
      role="button"
      aria-label={dia.etiqueta}
      aria-pressed={conEleccion ? elegido : undefined}
      aria-selected={elegido}
      disabled={dia.desactivado}
      onPress={onPress}
      style={({ pressed }) => [
        e.dia,
        elegido && { backgroundColor: tinte.tinta },
        hoy && conEleccion && !elegido && { boxShadow: `inset 0 0 0 1.5px ${tinte.tinta}` },
        pressed && { opacity: 0.6 },
      ]}
    >
      <View
        style={[
          e.numero,
          dia.claro && !elegido && { backgroundColor: '#FFFFFF' },
          hoy && !conEleccion && { backgroundColor: tinte.tinta },
        ]}
      >
        <TextoCorto
          f={lleno || hoy ? 'titulo' : 'textoSemi'}
          s={16}
          c={color}
          maxFontSizeMultiplier={1.5} // with more, the days of a week touch
          style={dia.tachado && { textDecorationLine: 'line-through' }}
        >
          {numero}
        </TextoCorto>
      </View>
      <View style={e.marca}>{dia.marca}</View>
    </Pressable>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row' },
  dia: { flex: 1, alignItems: 'center', minHeight: 48, paddingVertical: 4, borderRadius: 14 },
  numero: { minWidth: 30, height: 30, alignItems: 'center', justifyContent: 'center', borderRadius: 15 },
  marca: { flexDirection: 'row', justifyContent: 'center', gap: 3, minHeight: 7, paddingTop: 2 },
});
