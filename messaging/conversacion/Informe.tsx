import { useOcupado } from '@/core/ocupado';
import { supabase } from '@/core/supabase';
import { recortar } from '@/core/texto';
import { type Charla } from '@/messaging/mensajes';
import { DialogoTexto } from '@/ui/ventanas/DialogoTexto';
import { toast } from '@/ui/ventanas/toast';

const MAXIMO = 1500;

type Props = { visible: boolean; onCerrar: () => void; charla: Charla; demo: boolean };

/** Tells the platform's staff that something is wrong in a conversation, and nothing of what it says. */
export function Informe({ visible, onCerrar, charla: { yo, otro, alumno }, demo }: Props) {
  const [ocupado, ocupar] = useOcupado();

  async function enviar(escrito: string) {
    const partes = ['Chat', `alumno ${alumno}`, `de ${yo}`, `con ${otro}`, recortar(escrito.trim(), MAXIMO)];
    const mensaje = partes.filter(Boolean).join(' · ');
    const fallo = !demo && (await supabase.from('feedback').insert({ concepto: 'chat', mensaje })).error;
    if (fallo) return toast('No se ha podido enviar. Revisa la conexión.', 'error');
    onCerrar();
    toast('Enviado. Gracias');
  }
  return (
    <DialogoTexto
      visible={visible}
      titulo="Informar de un problema"
      texto="Avisaremos a tu autoescuela y lo revisaremos. No se envía ningún mensaje de la conversación."
      valor=""
      placeholder="Qué ha pasado (opcional)"
      multilinea
      ok="Enviar"
      ocupado={ocupado}
      onCerrar={onCerrar}
      onOk={(escrito) => ocupar(() => enviar(escrito))}
    />
  );
}
