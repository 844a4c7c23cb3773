import { telefono } from './telefono';
import type { Bloqueo } from './tipos';

export const bloqueo: Bloqueo = {
  async tipo() {
    return telefono.bloqueo.tipo;
  },
  async pedir(texto) {
    telefono.preguntas.push(texto);
    return telefono.bloqueo.tipo !== null && telefono.bloqueo.responde;
  },
};
