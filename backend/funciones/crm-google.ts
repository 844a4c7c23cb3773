import { randomBytes } from 'node:crypto';
import { atender, comoId, soloPlataforma } from '@/backend/acciones';
import { type Protocolo } from '@/backend/http';
import { pagina } from '@/backend/pagina';

const acciones = atender({
  /**
   * Puts the calendar right for a meeting that was made, changed or called off, by its id or that of the call that did so,
   * and takes out what else was called off with the same school. An event takes its id from the meeting, without the
   * dashes, which calendars refuse: asked twice, there is one. Answers it; null: no account is linked.
   */
  async crear(llamada) {
    await soloPlataforma(llamada);
    const id = comoId(Object(llamada.datos.reunion).id);
    const reuniones = await llamada.sql(
      `update crm_reuniones
       set google_evento = case when estado <> 'anulada' then replace(id::text, '-', '') end,
         meet_url = case when estado <> 'anulada' and modo = 'meet' then 'https://meet.example.com/' || id end
       where exists (select from privado.google where email is not null) and (
         id = $1 or estado = 'anulada' and google_evento is not null and autoescuela_id in (
           select autoescuela_id from crm_reuniones where id = $1
           union all select autoescuela_id from crm_acciones where id = $1
         )
       )
       returning id, google_evento`,
      [id],
    );
    return { evento: reuniones.find((reunion) => reunion.id === id)?.google_evento ?? null };
  },

  async conectar(llamada) {
    await soloPlataforma(llamada);
    const estado = randomBytes(24).toString('base64url');
    await llamada.sql(
      `insert into privado.google (estado, estado_hasta) values ($1, now() + interval '10 minutes')
       on conflict (unica) do update set estado = excluded.estado, estado_hasta = excluded.estado_hasta`,
      [estado],
    );
    return { url: `${llamada.servidor}/functions/v1/crm-google/enlace?estado=${estado}` };
  },

  async desconectar(llamada) {
    await soloPlataforma(llamada);
    await llamada.sql('update privado.google set email = null, conectada_en = null');
    return {};
  },
});

/** The page that opens in a browser, where nobody is signed in: the one-time text in its address says who sent it. */
const enlazar: Protocolo = async ({ metodo, url, cuerpo }, { base }) => {
  const VALE = 'estado = $1 and estado_hasta > now()';
  const estado = url.searchParams.get('estado');
  const [abierto] = await base.servidor(`select estado from privado.google where ${VALE}`, [estado]);
  if (!abierto) return pagina('Este enlace ya no vale', '<p>Vuelve a la app y pulsa otra vez «Conectar».</p>', 410);
  const email = new URLSearchParams(cuerpo.toString()).get('email')?.trim();
  if (metodo !== 'POST' || !email)
    return pagina(
      'Conectar el calendario',
      `<form method="post">
        <p><label>Cuenta de Google del equipo<br><input type="email" name="email" required autofocus></label></p>
        <button>Conectar</button>
      </form>`,
    );
  await base.servidor(
    `update privado.google set email = $2, conectada_en = now(), estado = null, estado_hasta = null where ${VALE}`,
    [estado, email],
  );
  return pagina('Calendario conectado', '<p>Ya puedes volver a la app.</p>');
};

/** The calendar in which sales keeps its meetings. Here the linked account is only an address, and events are made up. */
export const crmGoogle: Protocolo = (peticion, entorno) =>
  peticion.url.pathname.endsWith('/enlace') ? enlazar(peticion, entorno) : acciones(peticion, entorno);
