import { type Protocolo } from '@/backend/http';
import { pagina } from '@/backend/pagina';

const PAGINAS: Record<string, [titulo: string, texto: string]> = {
  privacidad: [
    'Política de privacidad',
    'Esta es una copia local de Velmora: los datos que escribes en ella se quedan en este ordenador.',
  ],
  soporte: ['Ayuda y soporte', '¿Algo no va como esperas? Cuéntalo desde tu perfil, en la app.'],
  android: [
    'Velmora para Android',
    'Aquí se descarga la última versión de la app. En esta copia local no hay ninguna.',
  ],
};

/** The pages of the product's web site that the app links to. */
export const web: Protocolo = async ({ url }) => {
  const [titulo, texto] = PAGINAS[url.pathname.split('/')[3] ?? ''] ?? [];
  return titulo ? pagina(titulo, `<p>${texto}</p>`) : pagina('Página no encontrada', '', 404);
};
