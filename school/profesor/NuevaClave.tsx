import { useState } from 'react';
import { type LoteCredenciales } from '@/account/credenciales';
import { HojaCredenciales } from '@/account/HojaCredenciales';
import { useOcupado } from '@/core/ocupado';
import { Boton } from '@/ui/botones/Boton';
import { NUEVA_CLAVE, nuevaClave, type Persona } from './clave';

/** Gives somebody who has lost the password a new one, to be changed at the next sign-in. */
export function NuevaClave(persona: Persona) {
  const [lote, ensenar] = useState<LoteCredenciales | null>(null);
  const [ocupado, ocupar] = useOcupado();
  return (
    <>
      <Boton
        variante="blanco"
        texto={ocupado ? 'Generando…' : NUEVA_CLAVE}
        desactivado={ocupado}
        onPress={() => void ocupar(async () => ensenar(await nuevaClave(persona)))}
      />
      <HojaCredenciales titulo={lote?.titulo ?? ''} lista={lote?.lista ?? null} onCerrar={() => ensenar(null)} />
    </>
  );
}
