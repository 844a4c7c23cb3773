import { useState } from 'react';
import { useAhora } from '@/core/ahora';
import { fechaLargaES, inicioDia, inicioMes, mesAnoES } from '@/core/fechas';
import { ConFlechas } from '@/ui/calendario/ConFlechas';
import { RejillaMes } from '@/ui/calendario/RejillaMes';
import { TINTE } from '@/ui/tintes';

type Props = { dia: number; onElegir: (dia: number) => void };

/** A month, to choose a day from today on. */
export function ElegirDia({ dia: elegido, onElegir }: Props) {
  const ahora = useAhora();
  const [mes, mostrar] = useState(() => inicioMes(elegido));
  return (
    <>
      <ConFlechas
        que="Mes"
        titulo={mesAnoES(mes)}
        tinte={TINTE.tuAgenda}
        sinAnterior={mes <= inicioMes(ahora)}
        onPaso={(paso) => mostrar(inicioMes(mes, paso))}
      />
      <RejillaMes
        mes={mes}
        ahora={ahora}
        tinte={TINTE.tuAgenda}
        elegido={elegido}
        dia={(dia) => {
          const pasado = dia < inicioDia(ahora);
          return { etiqueta: fechaLargaES(dia), tachado: pasado, desactivado: pasado };
        }}
        onDia={onElegir}
      />
    </>
  );
}
