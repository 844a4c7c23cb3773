import { Pressable, StyleSheet } from 'react-native';
import { useSync } from '@/core/sync/estado';
import { Punto } from '@/ui/etiquetas/Estado';
import { IcoChevron } from '@/ui/iconos';
import { Txt } from '@/ui/texto/Txt';
import { C, R } from '@/ui/tokens';
import { avisar } from '@/ui/ventanas/peticiones';
import { detalleSync, hayQueContar, textoSync } from './sincronizacion';

/** Tells of changes that only this phone has. */
export function FilaSync() {
  const estado = useSync();
  if (!hayQueContar(estado)) return null;
  const aviso = !estado.online || estado.fase === 'error';
  return (
    <Pressable
      role="button"
      onPress={() => avisar('Sincronización', detalleSync(estado))}
      style={({ pressed }) => [e.fila, aviso && e.aviso, pressed && { opacity: 0.7 }]}
    >
      <Punto color={aviso ? C.ambar : C.dim3} />
      <Txt f="textoSemi" s={14} c={aviso ? C.avisoTexto : C.dim} style={e.texto}>
        {textoSync(estado)}
      </Txt>
      <IcoChevron size={14} color={aviso ? C.avisoTexto : C.dim} />
    </Pressable>
  );
}

const e = StyleSheet.create({
  fila: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 44,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderColor: C.borde,
    borderRadius: R.campo,
    backgroundColor: C.gris,
  },
  aviso: { borderColor: C.avisoBorde, backgroundColor: C.avisoFondo },
  texto: { flex: 1 },
});
