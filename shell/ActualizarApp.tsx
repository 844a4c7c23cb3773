import { abrirActualizacion, versionApp } from '@/shell/cuenta/version';
import { Boton } from '@/ui/Boton';
import { C } from '@/ui/tokens';
import { Txt } from '@/ui/Txt';
import { Recado } from './Recado';

/** The installed build may not run any more. */
export function ActualizarApp() {
  return (
    <Recado
      titulo={'Actualiza\nVelmora'}
      texto="Hay una versión nueva necesaria para seguir usando la app. Actualízala y vuelve a abrirla: no se pierde nada."
    >
      <Txt s={13} c={C.dim3}>
        Tu versión: {versionApp()}
      </Txt>
      <Boton texto="Actualizar" onPress={abrirActualizacion} />
    </Recado>
  );
}
