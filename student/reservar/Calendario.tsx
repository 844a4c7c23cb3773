import { View } from 'react-native';
import { type HuecoReservable } from '@/core/agenda';
import { inicioDia, inicioMes, mesAnoES, partes } from '@/core/fechas';
import { ConFlechas } from '@/ui/calendario/ConFlechas';
import { RejillaMes } from '@/ui/calendario/RejillaMes';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { contar } from '@/ui/texto/frases';
import { TINTE } from '@/ui/tintes';
import { C } from '@/ui/tokens';
import { Zona } from '@/ui/tutorial/Zona';

type Props = {
  mes: number;
  onMes: (mes: number) => void;
  dia: number | null;
  onDia: (dia: number) => void;
  huecos: readonly HuecoReservable[];
  ahora: number;
  /** The first midnight that is too far ahead. */
  hasta: number;
};

/** Plenty, few, one. */
const colorDe = (n: number): string => (n > 2 ? C.ok : n > 1 ? C.gD : C.ambar);

/** The days of a month on which classes can be booked. */
export function Calendario({ mes, onMes, dia, onDia, huecos, ahora, hasta }: Props) {
  const porDia = new Map<number, number>();
  for (const { inicio } of huecos) {
    const suyo = inicioDia(Date.parse(inicio));
    porDia.set(suyo, (porDia.get(suyo) ?? 0) + 1);
  }
  const hoy = inicioDia(ahora);
  return (
    <Tarjeta>
      <ConFlechas
        titulo={mesAnoES(mes)}
        que="Mes"
        tinte={TINTE.agenda}
        onPaso={(paso) => onMes(inicioMes(mes, paso))}
        sinAnterior={mes === inicioMes(ahora)}
        sinSiguiente={inicioMes(mes, 1) >= hasta}
      />
      <Zona id="reservar.calendario">
        <RejillaMes
          mes={mes}
          ahora={ahora}
          tinte={TINTE.agenda}
          elegido={dia}
          onDia={onDia}
          dia={(este) => {
            const n = porDia.get(este) ?? 0;
            return {
              etiqueta: `${partes(este).d}, ${n ? contar(n, 'hueco') : 'sin huecos'}`,
              tachado: este < hoy || este >= hasta,
              apagado: !n,
              desactivado: !n,
              marca: n > 0 && (
                <View
                  style={{
                    width: 18,
                    height: 4,
                    borderRadius: 2,
                    backgroundColor: este === dia ? '#FFFFFF' : colorDe(n),
                  }}
                />
              ),
            };
          }}
        />
      </Zona>
    </Tarjeta>
  );
}
