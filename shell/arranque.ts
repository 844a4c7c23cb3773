// What the app has to know before it draws anything. Android also loads this when it wakes a killed app only to deliver
// positions: every module that is not needed then is loaded where it is first used.
import { alBorrar } from '@/account/restos';
import { contarFallo } from '@/core/errores';
import { sistema } from '@/device/sistema';

sistema.alFallar((error) => contarFallo(error));

alBorrar('grabacion', async () => {
  const { guardarLoGrabado } = await import('@/practice/rescate');
  await (await import('@/practice/rastreo')).pararRastreo(guardarLoGrabado);
});
alBorrar('trazas', async () => (await import('@/records/trazas')).olvidarTrazasEnMemoria());
alBorrar('nombresChat', async (usuario) => (await import('@/messaging/chats')).olvidarNombresChat(usuario));
alBorrar('chat', async () => (await import('@/messaging/chats')).olvidarChat());
