import { DibujoCoche } from '@/ui/dibujos/DibujoCoche';
import { Capsula } from '@/ui/etiquetas/Capsula';
import { IcoEstrella } from '@/ui/iconos';
import { Portada } from '@/ui/tarjetas/Portada';
import { TINTE } from '@/ui/tintes';

export function PortadaRutas({ total, mias }: { total: number; mias: number }) {
  return (
    <Portada
      tinte={TINTE.agenda}
      sf="map"
      rotulo="De la autoescuela"
      valor={total}
      unidad={total === 1 ? 'ruta guardada' : 'rutas guardadas'}
      dibujo={<DibujoCoche ancho={132} />}
      sitio={{ right: -14, bottom: 6 }}
    >
      {mias > 0 && (
        <Capsula
          fondo="#FFFFFF"
          color={TINTE.agenda.tinta}
          marca={<IcoEstrella llena size={12} color={TINTE.agenda.tinta} />}
          texto={mias === 1 ? '1 es tuya' : `${mias} son tuyas`}
        />
      )}
    </Portada>
  );
}
