import { type AlumnoLocal } from '@/core/registros';
import { CARTEL_SIN_SITIO } from './clase/carteles';
import { type ClaseEnCurso, useClase } from './clase/claseEnCurso';
import { celdaReloj, useAhora } from './clase/tiempo';
import { Cartel } from './mandos/Cartel';
import { ChipAlumno } from './mandos/ChipAlumno';
import { PistaEnClase } from './pista/PistaEnClase';

type Props = {
  clase: ClaseEnCurso;
  alumno: AlumnoLocal | null;
  /** That the time is nearly up, while it has to be read. */
  fin: string | null;
  onReloj: () => void;
  onFicha: () => void;
  onTerminar: () => void;
};

/** A class on the closed track: no map, no recording, no voice. */
export function VistaPista({ clase, alumno, fin, onReloj, onFicha, onTerminar }: Props) {
  const foto = useClase(clase);
  const ahora = useAhora();
  const cartel = fin ? { texto: fin } : foto.sinSitio && CARTEL_SIN_SITIO;
  return (
    <PistaEnClase
      permiso={alumno?.permiso}
      eventos={foto.sesion.eventos}
      pista={foto.sesion.pista}
      cabecera={cartel ? <Cartel {...cartel} /> : <ChipAlumno alumno={alumno} />}
      reloj={{ ...celdaReloj(foto, ahora), onPress: onReloj }}
      onCambiar={clase.cambiarPista}
      onFicha={onFicha}
      onTerminar={onTerminar}
    />
  );
}
