import { StyleSheet } from 'react-native';
import { type GrupoVehiculo } from '@/catalogue/permisos';
import { DibujoHabitos } from '@/ui/dibujos/DibujoHabitos';
import { Portada } from '@/ui/tarjetas/Portada';
import { contar } from '@/ui/texto/frases';
import { Txt } from '@/ui/texto/Txt';
import { TINTE } from '@/ui/tintes';
import { type HabitoEnLista } from './ajustes';
import { VEHICULOS } from './vehiculos';

export function PortadaHabitos({ grupo, habitos }: { grupo: GrupoVehiculo; habitos: readonly HabitoEnLista[] }) {
  const propios = habitos.filter(({ propio }) => propio).length;
  const ocultos = habitos.filter(({ oculto }) => oculto).length;
  return (
    <Portada
      tinte={TINTE.flota}
      sf="list.bullet"
      rotulo={`Hábitos ${VEHICULOS.find(({ k }) => k === grupo)?.de}`}
      valor={habitos.length - ocultos}
      unidad="a la vista"
      dibujo={<DibujoHabitos ancho={104} />}
      sitio={{ top: 20, right: 8 }}
    >
      <Txt s={14} c={TINTE.flota.texto} style={e.linea}>
        {`${habitos.length - propios} de Velmora`}
        {propios > 0 && ` y ${contar(propios, 'tuyo')}`}
        {ocultos > 0 && `; ${contar(ocultos, 'oculto')}`}
      </Txt>
    </Portada>
  );
}

const e = StyleSheet.create({
  linea: { maxWidth: '68%' },
});
