import { Pressable, StyleSheet, TextInput, View } from 'react-native';
import { type PropsCampo, CAMPO_WEB, useFoco } from './campo';
import { bordeFuerte } from './CeldaCampo';
import { Holgura } from './Holgura';
import { letra } from './letra';
import { Sf } from './Sf';
import { C } from './tokens';

type Props = Omit<PropsCampo, 'value' | 'onChangeText'> & { value: string; onChangeText: (texto: string) => void };

/** A search field that can be emptied with one tap. */
export function BuscadorLupa({ value, onChangeText, style, onFocus, onBlur, ...resto }: Props) {
  const { enfocado, manejadores } = useFoco({ onFocus, onBlur });
  return (
    <View style={[e.campo, enfocado && e.enfocado]}>
      <View style={{ pointerEvents: 'none' }}>
        <Sf name="magnifyingglass" size={16} color={C.dim} />
      </View>
      <TextInput
        placeholderTextColor={C.dim3}
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        {...resto}
        value={value}
        onChangeText={onChangeText}
        {...manejadores}
        style={[letra(value ? 'textoSemi' : 'texto', 16), e.entrada, style]}
      />
      {!!value && (
        <Pressable
          role="button"
          aria-label="Borrar la búsqueda"
          onPress={() => onChangeText('')}
          style={({ pressed }) => [e.borrar, pressed && { opacity: 0.6 }]}
        >
          <Holgura n={8} />
          <Sf name="xmark" size={11} color={C.dim} />
        </Pressable>
      )}
    </View>
  );
}

const e = StyleSheet.create({
  campo: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 48,
    paddingLeft: 14,
    paddingRight: 8,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: C.borde,
    backgroundColor: C.superficie,
  },
  enfocado: bordeFuerte(C.azul),
  // The field also lies under the symbol, so that a finger there finds it.
  entrada: {
    flex: 1,
    minWidth: 0,
    height: '100%',
    marginLeft: -40,
    paddingLeft: 40,
    paddingVertical: 0,
    color: C.tinta,
    ...CAMPO_WEB,
  },
  borrar: {
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: C.gris,
  },
});
