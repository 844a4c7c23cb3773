import { MESES_ES, partes, sumarDias } from '@/core/fechas';

/** Del 3 al 9 de marzo · Del 30 de marzo al 5 de abril */
export function textoSemana(lunes: number): string {
  const [de, a] = [partes(lunes), partes(sumarDias(lunes, 6))];
  const mes = ({ m }: { m: number }) => ` de ${MESES_ES[m - 1]}`;
  return `Del ${de.d}${de.m === a.m ? '' : mes(de)} al ${a.d}${mes(a)}`;
}
