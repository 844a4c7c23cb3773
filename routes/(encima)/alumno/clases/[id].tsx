import { despues } from '@/shell/despues';

/** It lies above the student's tabs: classes are opened from several of them, and back leads to where one came from. */
export default despues((todas) => todas.ClaseAlumno);
