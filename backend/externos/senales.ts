import { json, type Protocolo } from '@/backend/http';
import { aGrados } from './ciudad/geometria';
import { senalizacion, type Senal } from './ciudad/senalizacion';

/** The city keeps signs on posts, no traffic lights. */
const CODIGOS: Partial<Record<Senal['tipo'], string>> = {
  stop: 'R-1',
  ceda: 'R-2',
  prohibido: 'R-101',
  giro: 'R-303',
  obligatorio: 'R-402',
  limite: 'R-301_50',
  paso: 'S-13',
  bus: 'CarrilBus',
};

/** Easting and northing in metres, UTM zone 30 north: the city's filter speaks in them. */
function utm30({ lat, lng }: { lat: number; lng: number }): [este: number, norte: number] {
  const [radio, e2, escala] = [6_378_137, 0.0066943799901413165, 0.9996];
  const rad = Math.PI / 180;
  const fi = lat * rad;
  const ep2 = e2 / (1 - e2);
  const n = radio / Math.sqrt(1 - e2 * Math.sin(fi) ** 2);
  const t = Math.tan(fi) ** 2;
  const c = ep2 * Math.cos(fi) ** 2;
  const a = Math.cos(fi) * (lng + 3) * rad;
  const arco =
    radio *
    ((1 - e2 / 4 - (3 * e2 ** 2) / 64 - (5 * e2 ** 3) / 256) * fi -
      ((3 * e2) / 8 + (3 * e2 ** 2) / 32 + (45 * e2 ** 3) / 1024) * Math.sin(2 * fi) +
      ((15 * e2 ** 2) / 256 + (45 * e2 ** 3) / 1024) * Math.sin(4 * fi) -
      ((35 * e2 ** 3) / 3072) * Math.sin(6 * fi));
  return [
    500_000 + escala * n * (a + ((1 - t + c) * a ** 3) / 6),
    escala * (arco + n * Math.tan(fi) * (a ** 2 / 2 + ((5 - t + 9 * c + 4 * c ** 2) * a ** 4) / 24)),
  ];
}

/** Which codes a filter lets through: `codigo IN ('R-1','R-2')` or `codigo LIKE 'R-40%'`. */
function pide(filtro: string): (codigo: string) => boolean {
  const comienzo = /codigo LIKE '([^'%]*)%'/.exec(filtro)?.[1];
  if (comienzo !== undefined) return (codigo) => codigo.startsWith(comienzo);
  const lista = /codigo IN \(([^)]*)\)/.exec(filtro)?.[1]?.split(',') ?? [];
  return (codigo) => lista.includes(`'${codigo}'`);
}

/** The city's map service, with its one layer of road signs. */
export const senales: Protocolo = async ({ url }) => {
  const filtro = url.searchParams.get('CQL_FILTER') ?? '';
  const [x1, y1, x2, y2] = /BBOX\(geom,([^)]*)\)/.exec(filtro)?.[1]?.split(',').map(Number) ?? [];
  if (x1 === undefined || y1 === undefined || x2 === undefined || y2 === undefined)
    return json(400, { error: 'The filter needs a BBOX.' });
  const pedido = pide(filtro);

  const features = senalizacion().flatMap(({ id, tipo, punto: [x, y], calle }) => {
    const codigo = CODIGOS[tipo];
    if (!codigo || !pedido(codigo)) return [];
    // The post stands at the kerb.
    const sitio = aGrados([x + 3, y - 3]);
    const [este, norte] = utm30(sitio);
    if (este < x1 || este > x2 || norte < y1 || norte > y2) return [];
    return [
      {
        type: 'Feature',
        geometry: { type: 'Point', coordinates: [sitio.lng, sitio.lat] },
        properties: { id, codigo, calle, numero: String((id % 90) + 1) },
      },
    ];
  });
  return json(200, { type: 'FeatureCollection', features });
};
