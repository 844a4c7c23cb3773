import { useState } from 'react';
import { ScrollView } from 'react-native';
import { Boton } from '@/ui/botones/Boton';
import { Fila } from '@/ui/campos/Fila';
import { Txt } from '@/ui/texto/Txt';
import { CabeceraHoja } from '@/ui/ventanas/CabeceraHoja';
import { Dialogo } from '@/ui/ventanas/Dialogo';
import { DialogoTexto } from '@/ui/ventanas/DialogoTexto';
import { Hoja } from '@/ui/ventanas/Hoja';
import { avisar, confirmar, elegir } from '@/ui/ventanas/peticiones';
import { toast } from '@/ui/ventanas/toast';
import { TituloVentana } from '@/ui/ventanas/Ventana';
import { Apartado } from './Apartado';

type Abierta = 'hoja' | 'pasos' | 'alta' | 'dialogo' | 'valor' | 'nota' | null;

const OPCIONES = [
  ['Compartir el recorrido', 'compartir'],
  ['Cambiar el nombre', 'nombre'],
  ['Eliminar la práctica', 'eliminar'],
] as const;

export function Ventanas() {
  const [abierta, abrir] = useState<Abierta>(null);
  const [respuesta, ponerRespuesta] = useState('ninguna');
  const cerrar = () => abrir(null);

  const preguntar = async () => {
    const si = await confirmar('¿Eliminar la práctica?', 'No se puede deshacer.', {
      ok: 'Eliminar',
      destructivo: true,
    });
    ponerRespuesta(si ? 'sí' : 'no');
  };
  const ofrecer = async () => {
    const elegida = await elegir('Práctica 12', OPCIONES, { mensaje: 'Martes, 10:30', destructiva: 2 });
    ponerRespuesta(elegida ?? 'ninguna');
    if (elegida === 'nombre') abrir('valor');
  };
  const ofrecerDosVeces = async () => {
    const primera = elegir('Primera pregunta', Object.entries({ Uno: 0, Dos: 1 }));
    const segunda = elegir('Segunda pregunta', Object.entries({ Tres: 0, Cuatro: 1 }));
    ponerRespuesta(`${await primera} y ${await segunda}`);
  };
  const avisarDosVeces = () => {
    avisar('Sin conexión', 'Se enviará más tarde.');
    avisar('Batería baja');
    avisar('Batería baja');
  };
  const guardar = (texto: string) => {
    ponerRespuesta(`«${texto}»`);
    cerrar();
  };

  return (
    <>
      <Apartado titulo="Ventanas">
        <Txt>{`Última respuesta: ${respuesta}`}</Txt>
        <Boton variante="blanco" texto="Hoja" onPress={() => abrir('hoja')} />
        <Boton variante="blanco" texto="Hoja con pasos" onPress={() => abrir('pasos')} />
        <Boton variante="blanco" texto="Hoja alta" onPress={() => abrir('alta')} />
        <Boton variante="blanco" texto="Diálogo" onPress={() => abrir('dialogo')} />
        <Boton variante="blanco" texto="Valor corto" onPress={() => abrir('valor')} />
        <Boton variante="blanco" texto="Nota con dictado" onPress={() => abrir('nota')} />
        <Boton variante="blanco" texto="Elegir" onPress={ofrecer} />
        <Boton variante="blanco" texto="Elegir dos veces" onPress={ofrecerDosVeces} />
        <Boton variante="blanco" texto="Confirmar" onPress={preguntar} />
        <Boton variante="blanco" texto="Avisar" onPress={avisarDosVeces} />
      </Apartado>
      <Apartado titulo="Avisos breves">
        <Boton variante="suave" texto="Aviso bueno" onPress={() => toast('Práctica guardada')} />
        <Boton
          variante="suave"
          texto="Aviso largo"
          onPress={() => toast('Toca sobre la ruta para colocar la falta de María de los Ángeles Fernández', 'aviso')}
        />
        <Boton variante="suave" texto="Aviso malo" onPress={() => toast('No se ha podido guardar', 'error')} />
      </Apartado>

      <Hoja visible={abierta === 'hoja'} onCerrar={cerrar}>
        <CabeceraHoja titulo="María de los Ángeles Fernández-Villaverde" sub="Permiso B · 14 clases" />
        <Fila etiqueta="Matrícula" placeholder="1234 BCD" ultima />
        <Boton variante="suave" texto="Otra hoja encima" onPress={ofrecer} style={{ marginTop: 12 }} />
        <Boton variante="texto" texto="Preguntar desde aquí" onPress={preguntar} />
        <Boton variante="texto" texto="Fallar desde aquí" onPress={() => toast('No se ha podido guardar', 'error')} />
      </Hoja>
      <Hoja visible={abierta === 'pasos'} onCerrar={cerrar}>
        <CabeceraHoja titulo="Nueva falta" paso={1} />
        <Boton texto="Siguiente" onPress={cerrar} style={{ marginTop: 12 }} />
      </Hoja>
      <Hoja visible={abierta === 'alta'} onCerrar={cerrar} alto="85%">
        <CabeceraHoja titulo="Novedades" />
        <ScrollView>
          {Array.from({ length: 40 }, (_, i) => (
            <Txt key={i} lh={32}>{`Línea ${i + 1}`}</Txt>
          ))}
        </ScrollView>
      </Hoja>
      <Dialogo visible={abierta === 'dialogo'} onCerrar={cerrar}>
        <TituloVentana>Su formación está terminada</TituloVentana>
        <Txt s={15} lh={21} centrado>
          Puedes empezar otra práctica igualmente. La formación sigue terminada.
        </Txt>
        <Boton texto="Empezar" onPress={cerrar} style={{ alignSelf: 'stretch' }} />
      </Dialogo>
      <DialogoTexto
        visible={abierta === 'valor'}
        titulo="Nombre de la práctica"
        texto="Déjalo vacío para volver a «Práctica 12»."
        valor="Rotondas"
        vaciable
        onCerrar={cerrar}
        onOk={guardar}
      />
      <DialogoTexto
        visible={abierta === 'nota'}
        titulo="Nota de la clase"
        texto="Solo la ven los profesores de la autoescuela."
        valor=""
        placeholder="Qué ha ido bien, qué repetir"
        multilinea
        onCerrar={cerrar}
        onOk={guardar}
      />
    </>
  );
}
