import { useState } from 'react';
import { enEspana, inicioMes, mesAnoES, partes } from '@/core/fechas';
import { ConFlechas } from '@/ui/calendario/ConFlechas';
import { PuntosDia } from '@/ui/calendario/PuntosDia';
import { RejillaMes } from '@/ui/calendario/RejillaMes';
import { TiraSemana } from '@/ui/calendario/TiraSemana';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { TINTE } from '@/ui/tintes';
import { Apartado } from './Apartado';

const HOY = enEspana(2026, 3, 18);
const COLORES = [TINTE.tuAgenda.tinta, TINTE.examen.tinta];

export function Calendarios() {
  const [dia, elegir] = useState(enEspana(2026, 3, 20));
  const [mes, mostrar] = useState(HOY);
  return (
    <Apartado titulo="Calendarios">
      <TiraSemana dia={dia} ahora={HOY} tinte={TINTE.tuAgenda} onDia={elegir} />
      <Tarjeta relleno={12}>
        <ConFlechas
          que="Mes"
          titulo={mesAnoES(mes)}
          tinte={TINTE.tuAgenda}
          sinAnterior={mes === HOY}
          onPaso={(paso) => mostrar(inicioMes(mes, paso))}
        />
        <RejillaMes
          mes={mes}
          ahora={HOY}
          tinte={TINTE.tuAgenda}
          elegido={dia}
          dia={(t) => ({
            etiqueta: String(partes(t).d),
            tachado: t < HOY,
            desactivado: t < HOY,
            marca: <PuntosDia colores={t === dia ? ['#FFFFFF'] : COLORES.slice(0, partes(t).d % 3)} />,
          })}
          onDia={elegir}
        />
      </Tarjeta>
      <Tarjeta relleno={12}>
        <RejillaMes
          mes={mes}
          ahora={HOY}
          tinte={TINTE.agenda}
          conVecinos
          dia={(t) => ({ etiqueta: `El ${partes(t).d}` })}
          onDia={elegir}
        />
      </Tarjeta>
    </Apartado>
  );
}
