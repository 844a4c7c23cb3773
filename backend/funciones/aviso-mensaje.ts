import { json, type Protocolo } from '@/backend/http';

/** Would notify the receiver of a chat message; no notices leave this backend. */
export const avisoMensaje: Protocolo = async () => json(200, {});
