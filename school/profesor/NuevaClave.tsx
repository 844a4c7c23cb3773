import { useState } from 'react';
import { guardarCredenciales, type LoteCredenciales } from '@/account/credenciales';
import { invocar, pedirClave } from '@/account/cuentas';
import { HojaCredenciales } from '@/account/HojaCredenciales';
import { useOcupado } from '@/core/ocupado';
import { primerNombre } from '@/core/texto';
import { Boton } from '@/ui/botones/Boton';
import { confirmar } from '@/ui/ventanas/peticiones';
import { toast } from '@/ui/ventanas/toast';

type Props = { id: string; nombre: string; usuario: string | null; email?: string | null };

/** Gives somebody who has lost the password a new one, to be changed at the next sign-in. */
export function NuevaClave({ id, nombre, usuario, email }: Props) {
  const [lote, ensenar] = useState<LoteCredenciales | null>(null);
  const [ocupado, ocupar] = useOcupado();
  const generar = () =>
    ocupar(async () => {
      const aviso = 'La actual dejará de valer y deberá cambiarla al entrar.';
      if (!(await confirmar(`¿Contraseña nueva para ${nombre}?`, aviso, { ok: 'Generar' }))) return;
      const { datos, error } = await pedirClave(id, true, (intento) =>
        invocar<{ password: string }>({ accion: 'restablecer_clave', profesor_id: id, intento }),
      );
      if (!datos?.password) return toast(error || 'No se pudo', 'error');
      const acceso = { nombre, usuario: usuario ?? '', email: email ?? undefined, password: datos.password };
      ensenar(guardarCredenciales(`Acceso de ${primerNombre(nombre)}`, [acceso]));
    });
  return (
    <>
      <Boton
        variante="blanco"
        texto={ocupado ? 'Generando…' : 'Nueva contraseña provisional'}
        desactivado={ocupado}
        onPress={() => void generar()}
      />
      <HojaCredenciales titulo={lote?.titulo ?? ''} lista={lote?.lista ?? null} onCerrar={() => ensenar(null)} />
    </>
  );
}
