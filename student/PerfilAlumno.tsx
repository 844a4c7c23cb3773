import { useAjuste } from '@/core/ajuste';
import { miFicha } from '@/core/miFicha';
import { usePerfil } from '@/core/perfil';
import { ConTitulo } from '@/shell/cuenta/ConTitulo';
import { EliminarCuenta } from '@/shell/cuenta/EliminarCuenta';
import { FilaFaceId } from '@/shell/cuenta/FilaFaceId';
import { FilaContrasena, FilaSalir } from '@/shell/cuenta/FilasAcceso';
import { PieVersion } from '@/shell/cuenta/PieVersion';
import { SeccionCalendario } from '@/shell/cuenta/SeccionCalendario';
import { TarjetaPersona } from '@/shell/cuenta/TarjetaPersona';
import { Grupo } from '@/ui/Grupo';
import { iniciales } from '@/ui/nombres';
import { Pantalla } from '@/ui/Pantalla';
import { Pastilla } from '@/ui/Pastilla';
import { TINTE } from '@/ui/tintes';
import { Txt } from '@/ui/Txt';
import { AvisosAlumno } from './AvisosAlumno';

export function PerfilAlumno() {
  const yo = usePerfil();
  const ficha = useAjuste(miFicha);
  const [nombre = '', apellido = ''] = yo?.nombre.split(' ') ?? [];
  const profesor = ficha?.profesor?.split(' ')[0];
  return (
    <Pantalla conTabs gap={28}>
      <TarjetaPersona tinte={TINTE.alumnos} persona={yo} iniciales={iniciales(nombre, apellido)}>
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
          <FilaContrasena />
          <FilaSalir aviso="Se limpia todo lo de tu cuenta en este dispositivo." />
        </Grupo>
      </ConTitulo>
      <EliminarCuenta />
      <PieVersion />
    </Pantalla>
  );
}
