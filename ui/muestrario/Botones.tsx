import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Boton, type VarianteBoton } from '@/ui/botones/Boton';
import { BotonRedondo } from '@/ui/botones/BotonRedondo';
import { IcoMas } from '@/ui/iconos';
import { Cristal } from '@/ui/tarjetas/Cristal';
import { Txt } from '@/ui/texto/Txt';
import { C, R } from '@/ui/tokens';
import { Apartado } from './Apartado';

const VARIANTES: Record<VarianteBoton, string> = {
  primario: 'Iniciar práctica',
  blanco: 'Ver el recorrido',
  suave: 'Ahora no',
  hecho: 'Firmada',
  salir: 'Salir sin guardar',
  texto: 'Más opciones',
  enlace: 'y 4 más',
  peligro: 'Eliminar la práctica',
  falta: 'FALTA',
};

export function Botones() {
  const [veces, ponerVeces] = useState(0);
  const tocar = () => ponerVeces((n) => n + 1);
  const mas = (color: string) => <IcoMas size={18} color={color} />;
  return (
    <>
      <Apartado titulo="Botones">
        {Object.entries(VARIANTES).map(([variante, texto]) => (
          <Boton key={variante} variante={variante as VarianteBoton} texto={texto} onPress={tocar} />
        ))}
        <Boton texto="Añadir alumno" icono={mas('#FFFFFF')} onPress={tocar} />
        <Boton texto="Guardando…" desactivado onPress={tocar} />
        <Boton compacto variante="blanco" texto="Compacto" onPress={tocar} />
        <Boton texto="Empezar la clase de María de los Ángeles Fernández-Villaverde" onPress={tocar} />
        <Txt s={14}>{`Toques: ${veces}`}</Txt>
      </Apartado>
      <Apartado titulo="Redondos y cristal">
        <View style={e.mapa}>
          <BotonRedondo etiqueta="Añadir" onPress={tocar}>
            {mas(C.tinta)}
          </BotonRedondo>
          <BotonRedondo etiqueta="Añadir, plano" plano onPress={tocar}>
            {mas(C.tinta)}
          </BotonRedondo>
          <BotonRedondo etiqueta="Añadir, pequeño" tam={30} onPress={tocar}>
            {mas(C.tinta)}
          </BotonRedondo>
          <BotonRedondo etiqueta="Añadir, cristal" cristal onPress={tocar}>
            {mas(C.tinta)}
          </BotonRedondo>
          <BotonRedondo etiqueta="Añadir, sólido" cristal solido onPress={tocar}>
            {mas(C.tinta)}
          </BotonRedondo>
          <BotonRedondo etiqueta="Añadir, activo" cristal solido activo onPress={tocar}>
            {mas('#FFFFFF')}
          </BotonRedondo>
        </View>
        <View style={e.mapa}>
          <Cristal style={e.cristal}>
            <Txt>Cristal</Txt>
          </Cristal>
          <Cristal azul style={e.cristal}>
            <Txt c="#FFFFFF">Azul</Txt>
          </Cristal>
          <Cristal solido style={e.cristal}>
            <Txt>Sólido</Txt>
          </Cristal>
        </View>
      </Apartado>
    </>
  );
}

const e = StyleSheet.create({
  mapa: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 16,
    padding: 16,
    borderRadius: R.tarjeta,
    backgroundColor: '#A9C3A0',
  },
  cristal: { paddingVertical: 10, paddingHorizontal: 16, borderRadius: R.pill },
});
