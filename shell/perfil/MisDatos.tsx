import { useState } from 'react';
import { ConTitulo } from '@/account/ConTitulo';
import { cambiosDe, type Datos } from '@/account/persona';
import { useOcupado } from '@/core/ocupado';
import { type PerfilUsuario } from '@/core/perfil';
import { Boton } from '@/ui/botones/Boton';
import { Ocupada } from '@/ui/campos/Entrada';
import { Fila } from '@/ui/campos/Fila';
import { FormaTarjeta } from '@/ui/campos/FormaTarjeta';
import { Aviso } from '@/ui/tarjetas/Aviso';
import { toast } from '@/ui/ventanas/toast';
import { guardarDatos } from './datos';

type Props = {
  yo: PerfilUsuario | null;
  datos: Datos;
  onEscribir: (cambios: Partial<Datos>) => void;
  onGuardado: () => void;
};

export function MisDatos({ yo, datos, onEscribir, onGuardado }: Props) {
  const [clave, ponerClave] = useState('');
  const [fallo, ponerFallo] = useState<string | null>(null);
  const [guardando, ocupar] = useOcupado();
  const otroCorreo = !!yo && !!cambiosDe(yo, datos).email_contacto;

  const guardar = () =>
    ocupar(async () => {
      ponerFallo(null);
      const motivo = await guardarDatos(yo, datos, clave);
      ponerFallo(motivo);
      if (motivo !== null) return;
      ponerClave('');
      onGuardado();
      toast('Datos guardados');
    });

  return (
    <ConTitulo titulo="Mis datos">
      <Ocupada value={guardando}>
        <FormaTarjeta>
          <Fila
            etiqueta="Nombre"
            value={datos.nombre}
            onChangeText={(nombre) => onEscribir({ nombre })}
            autoCapitalize="words"
          />
          <Fila
            etiqueta="Apellidos"
            value={datos.apellidos}
            onChangeText={(apellidos) => onEscribir({ apellidos })}
            autoCapitalize="words"
          />
          <Fila
            etiqueta="DNI/NIE"
            placeholder="Para la ficha DGT"
            value={datos.dni}
            onChangeText={(dni) => onEscribir({ dni })}
            autoCapitalize="characters"
            autoCorrect={false}
          />
          <Fila
            etiqueta="Correo"
            placeholder="Opcional"
            value={datos.correo}
            onChangeText={(correo) => onEscribir({ correo })}
            keyboardType="email-address"
            autoCapitalize="none"
            autoCorrect={false}
            ultima={!otroCorreo}
          />
          {otroCorreo && (
            <Fila
              etiqueta="Contraseña"
              placeholder="La actual, para cambiar el email"
              value={clave}
              onChangeText={ponerClave}
              secureTextEntry
              autoCapitalize="none"
              autoComplete="current-password"
              ultima
            />
          )}
        </FormaTarjeta>
      </Ocupada>
      {!!fallo && <Aviso texto={fallo} />}
      <Boton
        variante="blanco"
        texto={guardando ? 'Guardando…' : 'Guardar cambios'}
        desactivado={guardando}
        onPress={guardar}
      />
    </ConTitulo>
  );
}
