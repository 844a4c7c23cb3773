import { type ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BLOQUES_CALLE, BLOQUES_PISTA } from '@/catalogue/bloques';
import { CATALOGO_FALTAS } from '@/catalogue/calle';
import { HABITOS } from '@/catalogue/habitos';
import { IconoBandera } from '@/catalogue/IconoBandera';
import { IconoBloqueCalle, IconoFaltaCalle } from '@/catalogue/IconoFaltaCalle';
import { IconoBloque, IconoFaltaPista } from '@/catalogue/IconoFaltaPista';
import { IconoPodio } from '@/catalogue/IconoPodio';
import { CATALOGO_PISTA } from '@/catalogue/pista';
import { Apartado } from '@/ui/muestrario/Apartado';
import { Txt } from '@/ui/texto/Txt';
import { C, GAP_LATERAL } from '@/ui/tokens';

type Icono = (props: { codigo: string; size: number }) => ReactNode;

const APARTADOS: readonly (readonly [titulo: string, Icono: Icono, codigos: readonly string[]])[] = [
  [
    'Bloques de la calle',
    ({ codigo, size }) => <IconoBloqueCalle k={codigo} size={size} />,
    BLOQUES_CALLE.map(({ k }) => k),
  ],
  ['Faltas de la calle', IconoFaltaCalle, CATALOGO_FALTAS.map(({ codigo }) => codigo)],
  ['Hábitos', IconoFaltaCalle, HABITOS.map(({ codigo }) => codigo)],
  [
    'Bloques de la pista',
    ({ codigo, size }) => <IconoBloque k={codigo} size={size} />,
    [...BLOQUES_PISTA.moto, ...BLOQUES_PISTA.camion].map(({ k }) => k),
  ],
  ['Faltas de la pista', IconoFaltaPista, [...CATALOGO_PISTA.map(({ codigo }) => codigo), 'otra']],
];

/** All drawings on one sheet, as small as a list shows them and enlarged. */
export function Faltas() {
  return (
    <ScrollView style={e.pagina} contentContainerStyle={e.contenido}>
      {APARTADOS.map(([titulo, Icono, codigos]) => (
        <Apartado key={titulo} titulo={titulo}>
          <View style={e.fila}>
            {codigos.map((codigo, i) => (
              <View key={i} style={e.muestra}>
                <View style={e.fila}>
                  <Icono codigo={codigo} size={28} />
                  <Icono codigo={codigo} size={56} />
                </View>
                <Txt s={10} c={C.dim}>
                  {codigo}
                </Txt>
              </View>
            ))}
          </View>
        </Apartado>
      ))}
      <View style={e.fila}>
        <IconoBandera color={C.tinta} />
        <IconoPodio />
      </View>
    </ScrollView>
  );
}

const e = StyleSheet.create({
  pagina: { flex: 1, backgroundColor: C.gris2 },
  contenido: { gap: 24, padding: GAP_LATERAL },
  fila: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', gap: 8 },
  muestra: { width: 100, gap: 2 },
});
