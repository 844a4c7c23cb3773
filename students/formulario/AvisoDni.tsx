import { dniValido } from '@/records/dni';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';

/** With as many characters as a number has, what is typed can be judged. */
const LARGO = 9;

/** Below the field, while somebody types. */
export const AvisoDni = ({ dni }: { dni: string }) =>
  dni.trim().length >= LARGO && !dniValido(dni) ? (
    <Txt role="alert" f="textoSemi" s={14} lh={20} c={C.rojoTexto}>
      Ese DNI/NIE no es válido: revisa los números y la letra.
    </Txt>
  ) : null;
