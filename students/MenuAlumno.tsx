import { ScrollView, StyleSheet, View } from 'react-native';
import { Boton } from '@/ui/botones/Boton';
import { CajaSuave } from '@/ui/IconoCaja';
import { IcoChevron } from '@/ui/iconos';
import { type Simbolo } from '@/ui/simbolos';
import { FilaGrupo } from '@/ui/tarjetas/Grupo';
import { Txt } from '@/ui/texto/Txt';
import { PIZARRA, ROJO, TINTE, type TinteApartado } from '@/ui/tintes';
import { C } from '@/ui/tokens';
import { Hoja } from '@/ui/ventanas/Hoja';
import { TituloVentana } from '@/ui/ventanas/Ventana';

export type OpcionMenuAlumno = {
  sf: Simbolo;
  /** Unique within its menu. */
  titulo: string;
  texto: string;
  tinte?: TinteApartado;
  peligro?: boolean;
  onPress: () => unknown;
};

type Props = {
  visible: boolean;
  onCerrar: () => void;
  nombre: string;
  antetitulo?: string;
  opciones: readonly OpcionMenuAlumno[];
};

/** What can be done with a student, or for all of them. A tap closes the menu and does it. */
export function MenuAlumno({ visible, onCerrar, nombre, antetitulo = 'ALUMNO', opciones }: Props) {
  return (
    <Hoja visible={visible} onCerrar={onCerrar}>
      <View style={e.cabecera}>
        <Txt f="textoSemi" s={13} ls={0.6} c={TINTE.alumnos.tinta}>
          {antetitulo}
        </Txt>
        <TituloVentana s={24} lh={29} numberOfLines={2}>
          {nombre}
        </TituloVentana>
      </View>
      <ScrollView style={e.lista} bounces={false}>
        {opciones.map((opcion, i) => (
          <Opcion key={opcion.titulo} {...opcion} ultima={i === opciones.length - 1} onCerrar={onCerrar} />
        ))}
      </ScrollView>
      <Boton variante="suave" texto="Cerrar" onPress={onCerrar} />
    </Hoja>
  );
}

type PropsOpcion = OpcionMenuAlumno & Pick<Props, 'onCerrar'> & { ultima: boolean };

function Opcion({ sf, titulo, texto, tinte, peligro, ultima, onPress, onCerrar }: PropsOpcion) {
  const [fondo, color] = peligro ? [ROJO.fondo, ROJO.texto] : [tinte?.fondo ?? '#F2F4F5', tinte?.tinta ?? PIZARRA];
  return (
    <FilaGrupo
      ultima={ultima}
      onPress={() => {
        onCerrar();
        onPress();
      }}
      style={e.opcion}
    >
      <CajaSuave sf={sf} fondo={fondo} color={color} lado={40} />
      <View style={e.textos}>
        <Txt f="textoSemi" c={peligro ? C.rojoTexto : C.tinta}>
          {titulo}
        </Txt>
        <Txt s={14} lh={19} c={C.dim}>
          {texto}
        </Txt>
      </View>
      {!peligro && <IcoChevron size={16} color={C.dim3} />}
    </FilaGrupo>
  );
}

const e = StyleSheet.create({
  cabecera: { alignItems: 'center', gap: 2, paddingTop: 6, paddingBottom: 10 },
  lista: { flexGrow: 0, marginBottom: 12 },
  opcion: { paddingHorizontal: 4 },
  textos: { flex: 1, gap: 1 },
});
