import { ConTitulo } from '@/account/ConTitulo';
import { EliminarCuenta } from '@/account/EliminarCuenta';
import { FilaFaceId } from '@/account/FilaFaceId';
import { FilaContrasena, FilaSalir } from '@/account/FilasAcceso';
import { FilaTutorial } from '@/account/FilaTutorial';
import { PieVersion } from '@/account/PieVersion';
import { SeccionCalendario } from '@/account/SeccionCalendario';
import { TarjetaPersona } from '@/account/TarjetaPersona';
import { PROPIO, useRecordado } from '@/core/memoria';
import { miFicha } from '@/core/miFicha';
import { usePerfil } from '@/core/perfil';
import { primerNombre } from '@/core/texto';
import { Pastilla } from '@/ui/etiquetas/Pastilla';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Grupo } from '@/ui/tarjetas/Grupo';
import { inicialesDe } from '@/ui/texto/nombres';
import { Txt } from '@/ui/texto/Txt';
import { TINTE } from '@/ui/tintes';
import { AvisosAlumno } from './AvisosAlumno';

export function PerfilAlumno() {
  const yo = usePerfil();
  const ficha = useRecordado(miFicha, PROPIO);
  const profesor = primerNombre(ficha?.profesor);
  return (
    <Pantalla conTabs gap={28}>
      <TarjetaPersona tinte={TINTE.alumnos} persona={yo} iniciales={inicialesDe(yo?.nombre ?? '')}>
        {ficha && (
          <Txt s={15} lh={20} c={TINTE.alumnos.texto}>
            {ficha.autoescuela}
            {!!profesor && `, con ${profesor}`}
          </Txt>
        )}
        {!!yo?.nickname && <Pastilla sf="person.fill" texto={`Usuario: ${yo.nickname}`} color={TINTE.alumnos.tinta} />}
      </TarjetaPersona>
      <AvisosAlumno />
      <SeccionCalendario quien="alumno" />
      <ConTitulo titulo="Cuenta">
        <Grupo>
          <FilaFaceId />
          <FilaTutorial />
          <FilaContrasena />
          <FilaSalir aviso="Se limpia todo lo de tu cuenta en este dispositivo." />
        </Grupo>
      </ConTitulo>
      <EliminarCuenta />
      <PieVersion />
    </Pantalla>
  );
}
