import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BotonFlecha } from '@/ui/botones/BotonFlecha';
import { BotonTinte } from '@/ui/botones/BotonTinte';
import { CeldaCampo } from '@/ui/campos/CeldaCampo';
import { Pestanas } from '@/ui/campos/Pestanas';
import { DibujoBirrete } from '@/ui/dibujos/DibujoBirrete';
import { CajaFecha, HoraCaja } from '@/ui/etiquetas/CajaFecha';
import { Chapa } from '@/ui/etiquetas/Chapa';
import { Etiqueta } from '@/ui/etiquetas/Etiqueta';
import { ChipAviso, Pastilla } from '@/ui/etiquetas/Pastilla';
import { Pildora } from '@/ui/etiquetas/Pildora';
import { Placa } from '@/ui/etiquetas/Placa';
import { BarraDia } from '@/ui/tarjetas/BarraDia';
import { Celdas } from '@/ui/tarjetas/Celdas';
import { Cifra } from '@/ui/tarjetas/Cifra';
import { Pieza } from '@/ui/tarjetas/Pieza';
import { Portada } from '@/ui/tarjetas/Portada';
import { Rotulo } from '@/ui/texto/Rotulo';
import { Txt } from '@/ui/texto/Txt';
import { TINTE, type Tono, VERDE_EN_CLASE, VERDE_TEXTO } from '@/ui/tintes';
import { C } from '@/ui/tokens';
import { Apartado } from './Apartado';

const TONOS: Record<Tono, string> = {
  ok: 'Apto',
  aviso: 'Sin firmar',
  grave: 'No apto',
  info: 'Pendiente',
  neutro: 'Aplazado',
};
const tonos = Object.entries(TONOS) as [Tono, string][];
const nada = () => {};

const opciones = (texto: string) => texto.split(' | ').map((t) => ({ k: t, texto: t }));

export function Tintes() {
  const [vista, ver] = useState('Día');
  const [concepto, elegir] = useState('Mejora');
  const [hora, ponerHora] = useState('10:30');
  return (
    <>
      <Apartado titulo="Pestañas">
        <Pestanas items={opciones('Día | Mes')} activa={vista} onCambiar={ver} />
        <Pestanas items={opciones('Incidencia | Mejora | Idea | Otro')} activa={concepto} onCambiar={elegir} />
        <Pestanas items={opciones('Ya tiene cuenta | Cuenta nueva')} activa={null} onCambiar={nada} />
        <Pestanas items={opciones('No avisar | 5 min | 15 min | 30 min')} activa="5 min" onCambiar={nada} />
      </Apartado>
      <Apartado titulo="Cajas de color">
        <Portada
          tinte={TINTE.alumnos}
          sf="person.2.fill"
          rotulo="Tus alumnos"
          valor={128}
          unidad="en formación"
          dibujo={<DibujoBirrete />}
          sitio={{ top: 14, right: -8 }}
        >
          <Pastilla texto="12 listos para el examen" color={VERDE_TEXTO} sf="flag.checkered" />
        </Portada>
        {Object.entries(TINTE).map(([area, tinte]) => (
          <Pieza key={area} tinte={tinte} etiqueta={area} onPress={nada} style={{ gap: 8 }}>
            <Rotulo sf="calendar" texto={area} tinte={tinte} />
            <Cifra valor="1.250" unidad="clases dadas este mes" tinte={tinte} />
            <Txt s={14} c={tinte.texto}>
              Del 1 al 22 de diciembre
            </Txt>
            <BarraDia dadas={4} enCurso={1} total={8} tinte={tinte} />
            <Celdas
              tinte={tinte}
              items={[
                { etiqueta: 'Clases', valor: 12 },
                { etiqueta: 'Faltas', valor: '—' },
                { etiqueta: 'Nota', valor: 'Apto', color: VERDE_TEXTO },
              ]}
            />
            <View style={e.fila}>
              <HoraCaja inicio="10:30" fin="11:15" tinte={tinte} />
              <CajaFecha arriba="24 sept" abajo="miércoles" tinte={tinte} />
              <BotonFlecha atras etiqueta="Día anterior" tinte={tinte} onPress={nada} />
              <BotonFlecha etiqueta="Día siguiente" tinte={tinte} onPress={nada} desactivado />
            </View>
            <View style={e.fila}>
              <ChipAviso texto="ITV en 12 días" />
              <ChipAviso grave texto="Caducada" />
              <Pildora texto={area} tinte={tinte} sf="clock" />
              <Chapa texto="Activa" tono="ok" blanca />
              <Placa texto="1234 BCD" />
            </View>
          </Pieza>
        ))}
        <Celdas
          grande
          items={[
            { etiqueta: 'Contratadas', valor: 30 },
            { etiqueta: 'Dadas', valor: 24 },
          ]}
        />
      </Apartado>
      <Apartado titulo="Etiquetas">
        <View style={e.fila}>
          {tonos.map(([tono, texto]) => (
            <Etiqueta key={tono} tono={tono} texto={texto} />
          ))}
        </View>
        <View style={e.fila}>
          {tonos.map(([tono, texto]) => (
            <Pildora key={tono} tono={tono} texto={texto} />
          ))}
        </View>
        <View style={e.fila}>
          {tonos.map(([tono, texto]) => (
            <Chapa key={tono} tono={tono} texto={texto} />
          ))}
        </View>
        <Etiqueta texto="Pendiente de la firma de María de los Ángeles Fernández" tono="aviso" />
        <Pildora texto="Pendiente de la firma de María de los Ángeles Fernández-Villaverde" lineas={2} />
        <View style={e.fila}>
          <Placa texto="1234 BCD" grande />
          <HoraCaja inicio="10:30" fin="11:15" tinte={TINTE.agenda} fuerte={VERDE_EN_CLASE} />
          <HoraCaja inicio="10:30" tinte={TINTE.agenda} apagada />
        </View>
      </Apartado>
      <Apartado titulo="Campos y botones de color">
        <View style={{ flexDirection: 'row', gap: 12 }}>
          <CeldaCampo etiqueta="Empieza" tinte={TINTE.agenda} value={hora} onChangeText={ponerHora} />
          <CeldaCampo etiqueta="Termina" tinte={TINTE.agenda} value="9:75" mal />
          <CeldaCampo etiqueta="Km" tinte={TINTE.agenda} placeholder="0" />
        </View>
        <BotonTinte texto="Reservar" onPress={nada} fondo={TINTE.agenda.tinta} color="#FFFFFF" />
        <BotonTinte texto="Ver los tickets" onPress={nada} fondo={TINTE.tickets.fondo} color={TINTE.tickets.tinta} />
        <BotonTinte desactivado texto="Reservando…" onPress={nada} fondo={C.azulSuave} color={C.azulTexto} />
      </Apartado>
    </>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
});
