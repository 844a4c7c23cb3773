import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { cambiosDe, corregirProfesor, type Datos, datosDe } from '@/account/persona';
import { type Ocupar, useOcupado } from '@/core/ocupado';
import { type ProfesorDeEscuela } from '@/platform/datos';
import { Boton } from '@/ui/botones/Boton';
import { type PropsCampo } from '@/ui/campos/campo';
import { Buscador } from '@/ui/campos/Buscador';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { Dialogo } from '@/ui/ventanas/Dialogo';
import { decirHecho } from '@/ui/ventanas/toast';
import { TituloVentana } from '@/ui/ventanas/Ventana';

type Props = { p: ProfesorDeEscuela; onCerrar: () => void; onCambio: () => void };

export function EditarProfesor({ visible, ...resto }: Props & { visible: boolean }) {
  const [ocupado, ocupar] = useOcupado();
  return (
    <Dialogo visible={visible} onCerrar={resto.onCerrar} ocupada={ocupado}>
      <Contenido ocupado={ocupado} ocupar={ocupar} {...resto} />
    </Dialogo>
  );
}

type PropsContenido = Props & { ocupado: boolean; ocupar: Ocupar };

function Contenido({ p, ocupado, ocupar, onCerrar, onCambio }: PropsContenido) {
  const visto = datosDe(p);
  const [escrito, escribir] = useState<Partial<Datos>>({});
  const { nombre, apellidos, dni } = { ...visto, ...escrito };
  const campo = (clave: keyof Datos) => (texto: string) => escribir({ ...escrito, [clave]: texto });

  const guardar = () =>
    ocupar(async () => {
      const correo = escrito.correo?.trim() || visto.correo;
      const fallo = await corregirProfesor(p.id, cambiosDe(p, { nombre, apellidos, dni, correo }));
      onCambio(); // the name may be stored although the DNI was refused
      if (decirHecho(fallo, 'Profesor guardado')) onCerrar();
    });

  return (
    <>
      <TituloVentana>Editar profesor</TituloVentana>
      <Txt s={15} lh={21} c={C.dim2} centrado>
        Deja el email vacío para no cambiarlo.
      </Txt>
      <Campo etiqueta="Nombre (uno o dos)" value={nombre} onChangeText={campo('nombre')} autoCapitalize="words" />
      <Campo etiqueta="Apellidos" value={apellidos} onChangeText={campo('apellidos')} autoCapitalize="words" />
      <Campo
        etiqueta="Nuevo email (opcional)"
        value={escrito.correo ?? ''}
        onChangeText={campo('correo')}
        autoCapitalize="none"
        keyboardType="email-address"
      />
      <Campo etiqueta="DNI/NIE (ficha DGT)" value={dni} onChangeText={campo('dni')} autoCapitalize="characters" />
      <View style={e.botones}>
        <Boton variante="suave" texto="Cancelar" desactivado={ocupado} onPress={onCerrar} style={e.boton} />
        <Boton
          texto={ocupado ? 'Guardando…' : 'Guardar'}
          desactivado={ocupado || !nombre.trim()}
          onPress={() => void guardar()}
          style={e.boton}
        />
      </View>
    </>
  );
}

const Campo = ({ etiqueta, ...campo }: PropsCampo & { etiqueta: string }) => (
  <View style={e.campo}>
    <Txt aria-hidden s={13} c={C.dim}>
      {etiqueta}
    </Txt>
    <Buscador aria-label={etiqueta} {...campo} returnKeyType="done" autoCorrect={false} />
  </View>
);

const e = StyleSheet.create({
  campo: { alignSelf: 'stretch', gap: 4 },
  botones: { alignSelf: 'stretch', flexDirection: 'row', gap: 10, marginTop: 4 },
  boton: { flex: 1, paddingHorizontal: 8 },
});
