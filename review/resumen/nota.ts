import { useModulos } from '@/core/modulos';
import { usePerfil } from '@/core/perfil';
import { type SesionLocal } from '@/core/registros';
import { puedeEditarNota } from '@/records/sesiones';
import { type Revision } from '@/review/clase';

/** Under the note for the student of a sealed class. */
export const FICHA_CERRADA = 'Lo verá en su app. La ficha ya está firmada y no cambia.';

/** What a note says to the teachers, and to the student. */
export type Textos = Readonly<{ texto: string; paraAlumno: string }>;

/** The note of a class, for who may write it. */
export function useNota(clase: SesionLocal, { anotar }: Revision) {
  const yo = usePerfil();
  const { app_alumno } = useModulos();
  const { nota } = clase;
  const editable = puedeEditarNota(clase, yo?.id ?? '');
  const textos: Textos = { texto: nota?.texto ?? '', paraAlumno: nota?.paraAlumno ?? '' };
  return {
    nota,
    textos,
    editable,
    /** The student has the app, where the note can be read. */
    conAlumno: editable && app_alumno === true,
    guardar(cambios: Partial<Textos>): void {
      const texto = cambios.texto?.trim() ?? textos.texto;
      const paraAlumno = cambios.paraAlumno?.trim() ?? textos.paraAlumno;
      if (!yo || !editable || (texto === textos.texto && paraAlumno === textos.paraAlumno)) return;
      anotar({
        texto,
        // An empty one takes the words out of the record sheet: only where there were some.
        ...((paraAlumno || nota?.paraAlumno !== undefined) && { paraAlumno }),
        autorId: yo.id,
        autor: yo.nombre,
        en: Date.now(),
      });
    },
  };
}
