import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { invocar } from '@/account/cuentas';
import { useCarga } from '@/core/carga';
import { type ProfesorDePanel, type ResumenEscuela } from '@/core/escuela';
import { useOcupado } from '@/core/ocupado';
import { supabase } from '@/core/supabase';
import { primerNombre } from '@/core/texto';
import { Boton } from '@/ui/botones/Boton';
import { Fila } from '@/ui/campos/Fila';
import { FormaTarjeta } from '@/ui/campos/FormaTarjeta';
import { Aviso } from '@/ui/tarjetas/Aviso';
import { SinDatos } from '@/ui/tarjetas/SinDatos';
import { capitalizarNombre } from '@/ui/texto/nombres';
import { Seccion, Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { toast } from '@/ui/ventanas/toast';
import { Mudanza } from './Mudanza';
import { NuevaClave } from './NuevaClave';

type Props = {
  p: ProfesorDePanel;
  /** Those that the head can move somebody to. */
  escuelas: readonly ResumenEscuela[];
  onCambio: () => void;
};

/** A teacher's account, for the head of the school. */
export function Cuenta({ p, escuelas, onCambio }: Props) {
  const deBaja = p.estado === 'baja';
  const mandaEnSuCuenta = deBaja || p.rol === 'admin';
  const otras = escuelas.filter(({ autoescuela_id }) => autoescuela_id !== p.autoescuela_id);
  return (
    <>
      <SusDatos p={p} soloVer={deBaja} onCambio={onCambio} />
      {!mandaEnSuCuenta && (
        <View style={e.seccion}>
          <Seccion>Acceso</Seccion>
          <Txt s={15} lh={21} c={C.dim}>
            Si ha perdido la contraseña, genera una nueva y entrégasela.
          </Txt>
          <NuevaClave id={p.profesor_id} nombre={p.nombre} usuario={p.nickname} />
        </View>
      )}
      {!mandaEnSuCuenta && otras.length > 0 && (
        <View style={e.seccion}>
          <Seccion>Autoescuela</Seccion>
          <Mudanza
            p={p}
            otras={otras}
            actual={escuelas.find(({ autoescuela_id }) => autoescuela_id === p.autoescuela_id)?.nombre}
            onCambio={onCambio}
          />
        </View>
      )}
    </>
  );
}

/** Name and surnames as they are stored: a whole name can't be taken apart by guessing. */
async function leerNombre({ profesor_id, autoescuela_id }: ProfesorDePanel) {
  const { data } = await supabase.rpc('profesores_de', { p_ae: autoescuela_id });
  return data?.find(({ id }) => id === profesor_id) ?? null;
}

type PropsDatos = { p: ProfesorDePanel; soloVer: boolean; onCambio: () => void };
type Campos = Partial<Readonly<{ nombre: string; apellidos: string; email: string }>>;

function SusDatos({ p, soloVer, onCambio }: PropsDatos) {
  const { datos: guardado, fallo, recargar } = useCarga(() => leerNombre(p), [p.profesor_id, p.autoescuela_id]);
  const [escrito, escribir] = useState<Campos>({});
  const [error, ponerError] = useState<string | null>(null);
  const [ocupado, ocupar] = useOcupado();
  const nombre = escrito.nombre ?? (guardado?.nombre_pila || primerNombre(p.nombre));
  const apellidos =
    escrito.apellidos ?? (guardado?.nombre_pila ? (guardado.apellidos ?? '') : p.nombre.split(' ').slice(1).join(' '));
  const email = escrito.email ?? p.email_contacto ?? '';
  const pila = capitalizarNombre(nombre);

  const guardar = () =>
    ocupar(async () => {
      ponerError(null);
      const nuevo = { nombre: pila, apellidos: capitalizarNombre(apellidos), email: email.trim() };
      const respuesta = await invocar({
        accion: 'editar_profesor',
        profesor_id: p.profesor_id,
        nombre_pila: nuevo.nombre,
        apellidos: nuevo.apellidos,
        email: nuevo.email,
      });
      if (respuesta.error !== null) return ponerError(respuesta.error);
      toast('Perfil guardado');
      escribir({ ...nuevo, email: nuevo.email || undefined }); // an emptied address stays stored, and shows again
      recargar();
      onCambio();
    });

  if (!guardado)
    return (
      <View style={e.seccion}>
        <Seccion>Sus datos</Seccion>
        <SinDatos fallo={fallo} recargar={recargar} texto="No se han podido cargar sus datos. Revisa la conexión." />
      </View>
    );
  return (
    <View style={e.seccion}>
      <Seccion>Sus datos</Seccion>
      <FormaTarjeta>
        <Fila
          etiqueta="Nombre"
          value={nombre}
          onChangeText={(texto) => escribir({ ...escrito, nombre: texto })}
          autoCapitalize="words"
          editable={!soloVer && !ocupado}
        />
        <Fila
          etiqueta="Apellidos"
          value={apellidos}
          onChangeText={(texto) => escribir({ ...escrito, apellidos: texto })}
          autoCapitalize="words"
          editable={!soloVer && !ocupado}
        />
        <Fila
          etiqueta="Email"
          value={email}
          onChangeText={(texto) => escribir({ ...escrito, email: texto })}
          placeholder="También le vale para entrar"
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          editable={!soloVer && !ocupado}
          ultima
        />
      </FormaTarjeta>
      {error !== null && <Aviso grave texto={error} />}
      {!soloVer && (
        <Boton
          variante="blanco"
          texto={ocupado ? 'Guardando…' : 'Guardar'}
          desactivado={ocupado || pila.length < 2}
          onPress={() => void guardar()}
        />
      )}
    </View>
  );
}

const e = StyleSheet.create({ seccion: { gap: 12 } });
