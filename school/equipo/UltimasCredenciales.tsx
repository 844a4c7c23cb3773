import { type LoteCredenciales, useCredencialesRecientes } from '@/account/credenciales';
import { Boton } from '@/ui/botones/Boton';

/** For whoever closed the sheet too soon: the last passwords handed out, while they are kept. */
export function UltimasCredenciales({ onVer }: { onVer: (lote: LoteCredenciales) => void }) {
  const lote = useCredencialesRecientes();
  if (!lote) return null;
  return (
    <Boton
      variante="texto"
      texto={`Volver a ver las últimas credenciales (${lote.restanteMin} min)`}
      onPress={() => onVer(lote)}
    />
  );
}
