import { enlaces } from '@/device/enlaces';
import { toast } from '@/ui/ventanas/toast';

const abrir = async (direccion: string, siNo: string) => {
  if (!(await enlaces.abrir(direccion))) toast(siNo, 'error');
};

export const llamar = (numero: string) =>
  abrir(`tel:${numero.replace(/\s/g, '')}`, 'No se puede llamar desde este dispositivo');
export const escribir = (email: string) =>
  abrir(`mailto:${email}`, 'No se puede escribir correos desde este dispositivo');
export const entrarAlMeet = (url: string) => abrir(url, 'No se ha podido abrir el Meet');
