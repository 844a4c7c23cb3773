import { despues } from '@/shell/despues';

const FichaAlumno = despues(({ FichaAlumno }) => FichaAlumno);

export default function FichaJefe() {
  return <FichaAlumno soloVer />;
}
