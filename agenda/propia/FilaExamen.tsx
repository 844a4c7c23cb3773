import { HoraExamen } from '@/agenda/HoraExamen';
import { type FilaExamen as Fila } from '@/agenda/modelo/dia';
import { textoExamen } from '@/agenda/modelo/examenes';
import { Pildora } from '@/ui/etiquetas/Pildora';
import { Txt } from '@/ui/texto/Txt';
import { TINTE } from '@/ui/tintes';
import { C } from '@/ui/tokens';
import { type Agenda } from './useAgenda';
import { Detalles, FilaAgenda } from './FilaAgenda';
import { useAbrirFicha } from './rutas';

type Props = { agenda: Agenda; fila: Fila; ultima: boolean };

export function FilaExamen({ agenda, fila: { ex }, ultima }: Props) {
  const abrirFicha = useAbrirFicha();
  return (
    <FilaAgenda
      ultima={ultima}
      onPress={() => abrirFicha(ex.alumno_id)}
      hora={<HoraExamen ex={ex} hoy={agenda.hoy} proximo={ex === agenda.examen} />}
    >
      <Txt f="textoSemi" lh={20} numberOfLines={2}>
        {agenda.nombre(ex.alumno_id)}
      </Txt>
      <Detalles>
        <Pildora texto="Examen" sf="graduationcap.fill" tinte={TINTE.examen} />
        <Txt s={14} c={C.dim}>
          {textoExamen(ex)}
        </Txt>
      </Detalles>
    </FilaAgenda>
  );
}
