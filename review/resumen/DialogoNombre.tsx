import { type Revision } from '@/review/clase';
import { nombreSesion } from '@/ui/texto/nombres';
import { DialogoTexto } from '@/ui/ventanas/DialogoTexto';

type Props = {
  visible: boolean;
  revision: Revision;
  /** Its present name, and the number that it goes by without one. */
  titulo: string;
  numero: number | undefined;
  onCerrar: () => void;
};

export function DialogoNombre({ visible, revision, titulo, numero, onCerrar }: Props) {
  const deSerie = nombreSesion({}, numero);
  function guardar(texto: string) {
    const nombre = texto.trim();
    revision.cambiar(() => ({ nombre: nombre === deSerie ? undefined : nombre || undefined }));
    onCerrar();
  }
  return (
    <DialogoTexto
      visible={visible}
      vaciable
      titulo="Nombre de la práctica"
      texto={`Déjalo vacío para volver a «${deSerie}».`}
      valor={titulo}
      onOk={guardar}
      onCerrar={onCerrar}
    />
  );
}
