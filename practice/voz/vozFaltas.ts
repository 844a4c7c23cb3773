import { useEffect, useEffectEvent, useState } from 'react';
import { type GrupoVehiculo } from '@/catalogue/permisos';
import { useEmisor } from '@/core/emisor';
import { entenderFalta, type FaltaEntendida } from './entender';
import { cambioOido, escucharFaltas, loOido, type ProblemaVoz } from './escucha';

type Opciones = {
  encendida: boolean;
  grupo: GrupoVehiculo;
  /** "Falta" was heard: notes one and gives its id. */
  onFalta: () => string | undefined;
  /** It was none after all. */
  onNada: (id: string) => void;
  /** The phrase of that fault is over. */
  onConfirmar: (id: string, dicho: FaltaEntendida) => void;
};

/** Takes faults by voice while it is switched on. `problema` says why it cannot. */
export function useVozFaltas({ encendida, grupo, onFalta, onNada, onConfirmar }: Opciones) {
  const [escuchando, ponerEscuchando] = useState(false);
  const [problema, ponerProblema] = useState<ProblemaVoz | null>(null);
  const apuntar = useEffectEvent(onFalta);
  const retirar = useEffectEvent(onNada);
  const confirmar = useEffectEvent(onConfirmar);
  const entender = useEffectEvent((frase: string) => entenderFalta(frase, grupo));

  useEffect(() => {
    if (!encendida) return;
    const callar = escucharFaltas({
      onFalta: () => apuntar(),
      onNada: (id) => retirar(id),
      onConfirmar: (id, dicho) => confirmar(id, dicho),
      entender: (frase) => entender(frase),
      onEscuchando: ponerEscuchando,
      onProblema: ponerProblema,
    });
    return () => {
      callar();
      ponerEscuchando(false);
      ponerProblema(null);
    };
  }, [encendida]);

  return { escuchando, problema };
}

/** What has been heard of the fault being spoken: empty right after "falta", null when none is. */
export const useOidoVoz = (): string | null => useEmisor(cambioOido, loOido);
