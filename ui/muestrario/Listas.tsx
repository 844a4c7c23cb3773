import { StyleSheet, View } from 'react-native';
import { VerMas } from '@/ui/botones/VerMas';
import { Avatar } from '@/ui/etiquetas/Avatar';
import { CajaFecha, HoraCaja } from '@/ui/etiquetas/CajaFecha';
import { Chapa } from '@/ui/etiquetas/Chapa';
import { Chip } from '@/ui/etiquetas/Chip';
import { Estado, Punto } from '@/ui/etiquetas/Estado';
import { InicialAE } from '@/ui/etiquetas/InicialAE';
import { Pildora } from '@/ui/etiquetas/Pildora';
import { CajaSuave, IconoCaja } from '@/ui/IconoCaja';
import { IcoChevron } from '@/ui/iconos';
import { Aviso } from '@/ui/tarjetas/Aviso';
import { AvisoAmbar } from '@/ui/tarjetas/AvisoAmbar';
import { Esqueleto } from '@/ui/tarjetas/Esqueleto';
import { FilaGrupo, Grupo } from '@/ui/tarjetas/Grupo';
import { Metricas } from '@/ui/tarjetas/Metricas';
import { MetricasCeldas } from '@/ui/tarjetas/MetricasCeldas';
import { Tarjeta } from '@/ui/tarjetas/Tarjeta';
import { Vacio } from '@/ui/tarjetas/Vacio';
import { Linea } from '@/ui/texto/Linea';
import { iniciales } from '@/ui/texto/nombres';
import { SeccionCon } from '@/ui/texto/SeccionCon';
import { Txt } from '@/ui/texto/Txt';
import { COLOR_GESTION, PIZARRA, TINTE, VERDE_EN_CLASE, VERDE_PUNTO } from '@/ui/tintes';
import { C, R } from '@/ui/tokens';
import { Apartado } from './Apartado';

const nada = () => {};
const LARGO = 'María de los Ángeles Fernández-Villaverde';

export function Listas() {
  return (
    <>
      <Apartado titulo="Tarjetas y filas">
        <SeccionCon titulo="Alumnos de la autoescuela" derecha="1.250 en total" />
        <Tarjeta onPress={nada}>
          <Txt f="textoSemi">{LARGO}</Txt>
          <Txt s={14} c={C.dim}>
            Permiso B
          </Txt>
        </Tarjeta>
        <Grupo>
          <FilaGrupo onPress={nada}>
            <Avatar id="demo-m1" texto={iniciales('María', 'Fernández')} />
            <View style={e.textos}>
              <Txt f="textoSemi" numberOfLines={1}>
                {LARGO}
              </Txt>
              <Linea sf="clock" texto="Hoy, 10:30 · 45 min" color={C.dim} />
            </View>
            <IcoChevron size={16} color={C.dim3} />
          </FilaGrupo>
          <FilaGrupo onPress={nada}>
            <HoraCaja inicio="10:30" fin="11:15" tinte={TINTE.agenda} />
            <View style={e.textos}>
              <Txt f="textoSemi">Íñigo Núñez</Txt>
              <Estado texto="Dando clase" color={VERDE_EN_CLASE} />
            </View>
            <Pildora texto="Sin firmar" tono="aviso" />
          </FilaGrupo>
          <FilaGrupo onPress={nada}>
            <CajaFecha arriba="24 sept" abajo="miércoles" tinte={TINTE.examen} />
            <View style={e.textos}>
              <Txt f="textoSemi">Examen práctico</Txt>
              <Pildora texto="Aplazado" tono="neutro" />
            </View>
          </FilaGrupo>
          <FilaGrupo>
            <InicialAE id="ae1" nombre="Autoescuela Sol" />
            <View style={e.textos}>
              <Txt f="textoSemi">Autoescuela Sol</Txt>
              <Chapa texto="Dando clase" tono="ok" punto={VERDE_PUNTO} />
            </View>
          </FilaGrupo>
          <FilaGrupo ultima>
            <IconoCaja sf="calendar" color={COLOR_GESTION.agenda} />
            <CajaSuave sf="car.fill" fondo={TINTE.flota.fondo} color={TINTE.flota.tinta} />
            <InicialAE id="ae" nombre="Autoescuela de pruebas" gris />
            <Avatar id="demo-m2" texto="ÍN" tam={60} />
            <Punto color={PIZARRA} />
          </FilaGrupo>
        </Grupo>
        <VerMas quedan={12345} onPress={nada} />
      </Apartado>
      <Apartado titulo="Cifras">
        <Metricas
          items={[
            { etiqueta: 'Clases', valor: 24 },
            { etiqueta: 'Tiempo', valor: '18 h 05' },
            { etiqueta: 'Faltas', valor: 112, color: C.rojoTexto, onPress: nada },
          ]}
        />
        <MetricasCeldas
          items={[
            { etiqueta: 'Tiempo', valor: '45:12' },
            { etiqueta: 'Km', valor: '12,50' },
            { etiqueta: 'Faltas', valor: 3, rojo: true, onPress: nada },
          ]}
        />
        <View style={e.mapa}>
          <Metricas
            flotante
            solido
            items={[
              { etiqueta: 'Km', valor: '12,50' },
              { etiqueta: 'Media', valor: '38' },
              { etiqueta: 'Paradas', valor: 7 },
            ]}
          />
          <View style={{ flexDirection: 'row', gap: 8 }}>
            <Chip solido>
              <Punto color={C.rojo} />
              <Txt f="textoSemi" s={14}>
                Grabando
              </Txt>
            </Chip>
            <Chip>
              <Txt f="textoSemi" s={14}>
                Sin GPS
              </Txt>
            </Chip>
          </View>
        </View>
      </Apartado>
      <Apartado titulo="Avisos, vacío y carga">
        <Aviso texto="No se guarda en el teléfono: apúntala antes de cerrar." />
        <Aviso grave texto="La ubicación está apagada. La práctica no se está grabando." />
        <AvisoAmbar texto="Otra clase de María de los Ángeles empieza a la misma hora." />
        <AvisoAmbar grave texto="El seguro del coche caducó el 12 de marzo." />
        <Vacio
          texto="Todavía no tienes alumnos asignados. Búscalos arriba o crea uno nuevo."
          accion={{ texto: 'Crear alumno', onPress: nada }}
        />
        <Esqueleto />
      </Apartado>
    </>
  );
}

const e = StyleSheet.create({
  textos: { flex: 1, gap: 4 },
  mapa: { gap: 12, padding: 16, borderRadius: R.tarjeta, backgroundColor: '#A9C3A0' },
});
