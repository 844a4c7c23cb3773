-- The procedures that the app calls: what a plain read or write of a table can't do or may not do. Loaded after
-- esquema.sql, here and into a hosted project.
--
-- Procedures stand in `public`. They run with the rights of the owner, past every policy, so each one checks by itself
-- what its caller may do to the rows it names: every id in a call is only the caller's word.
--
-- Rules that several of them share stand in `privado`, without rights of their own. These four also serve the server
-- itself, when somebody leaves for good:
--   privado.cerrar_cuenta(perfil)        nobody signs in with it any more, every session ends
--   privado.dar_de_baja_profesor(perfil) the same, and the person's data move to the locked store; the classes given stay
--   privado.olvidar_alumno(alumno)       a student's data move there; the classes stay
--   privado.archivar_alumno(alumno)      the whole of a student moves there
--
-- A refusal is a finished sentence that the user reads as it stands; the exceptions are `agenda_cambiada` and
-- `agenda_ocupada`, which the app words by itself. One with a code that PostgreSQL uses too has `frase` for its detail:
-- the other words of the database are shown to nobody.
--
-- PostgreSQL doesn't know which columns of an answer may be null. Their names stand in the procedure's comment, from
-- where the app's types have them.


-- 1. Shared rules -----------------------------------------------------------------------------------------------------

-- Refuses a caller without the right. Unknown (null) counts as no.
create function privado.exigir(condicion boolean, motivo text default 'No tienes permiso para hacer esto.') returns void
language plpgsql as $$
begin
  if condicion is not true then
    raise exception '%', motivo using errcode = 'insufficient_privilege', detail = 'frase';
  end if;
end $$;

-- Calendar days are those of peninsular Spain.
create function privado.hoy() returns date
language sql stable as $$
  select (now() at time zone 'Europe/Madrid')::date
$$;

create function privado.medianoche(dia date) returns timestamptz
language sql stable as $$
  select dia::timestamp at time zone 'Europe/Madrid'
$$;

-- "1 hora", "3 horas".
create function privado.cuantas(n integer, una text, varias text) returns text
language sql immutable as $$
  select n || ' ' || case n when 1 then una else varias end
$$;

-- A setting that may be a number or a text, as the app reads it: "" is 0, anything unreadable null.
create function privado.numero(valor jsonb) returns numeric
language sql immutable as $$
  select case when texto = '' then 0 when texto ~ '^[+-]?\d*\.?\d+$' then texto::numeric end
  from (select trim(valor #>> '{}')) t (texto)
$$;

-- Is a feature of the school switched on? Three of them are, until somebody switches them off.
create function privado.modulo(ajustes jsonb, nombre text) returns boolean
language sql immutable as $$
  select case
    when nombre in ('agenda', 'huecos_profesor', 'alumnos_profesor')
      then ajustes #> array['modulos', nombre] is distinct from 'false'
    else ajustes #> array['modulos', nombre] is not distinct from 'true'
  end
$$;

-- Lengths of a class, of the pause between two and of an exam. A class of 0 would fill a slot with classes without end.
create function privado.agenda(ajustes jsonb, out duracion interval, out margen interval, out examen interval)
language sql immutable as $$
  with duraciones as (
    select privado.numero(valor) as minutos, orden
    from jsonb_path_query(coalesce(nullif(ajustes #> '{agenda,duraciones}', '[]'), '[45, 90]'), '$[*]')
      with ordinality as d (valor, orden)
    where privado.numero(valor) > 0
  )
  select
    interval '1 minute' * coalesce((
      select minutos from duraciones
      order by minutos = privado.numero(ajustes #> '{agenda,defecto}') desc nulls last, orden
      limit 1
    ), 45),
    interval '1 minute' * least(60, greatest(0, coalesce(privado.numero(ajustes #> '{agenda,margen}'), 0))),
    interval '1 minute' * (select case when n >= 10 then n else 30 end from privado.numero(ajustes #> '{agenda,examen}') n)
$$;

create function privado.regla(ajustes jsonb, nombre text, defecto integer, minimo integer, maximo integer)
returns integer
language sql immutable as $$
  select least(maximo, greatest(minimo,
    coalesce(floor(privado.numero(ajustes #> array['reservas', nombre]) + 0.5), defecto)))::integer
$$;

-- The school's rules for students who book by themselves.
create function privado.reglas(
  ajustes jsonb,
  out antelacion_horas integer, out dias_vista integer, out por_semana integer, out a_la_vez integer,
  out anular_horas integer
)
language sql immutable as $$
  select
    privado.regla(ajustes, 'antelacion_horas', 2, 0, 168),
    privado.regla(ajustes, 'dias_vista', 14, 1, 90),
    privado.regla(ajustes, 'por_semana', 0, 0, 7), -- 0 = no limit
    privado.regla(ajustes, 'a_la_vez', 3, 1, 10),
    privado.regla(ajustes, 'anular_horas', 24, 0, 168)
$$;

/* Classes that a session counts for: what the teacher set at signing, else what the school's settings say. Under 15
   minutes nothing was taught. */
create function privado.clases_de(inicio timestamptz, fin timestamptz, consumidas integer, ajustes jsonb)
returns integer
language sql immutable as $$
  select case
    when fin is null then 0
    when consumidas is not null then consumidas
    when fin - inicio < interval '15 minutes' then 0
    when ajustes #>> '{clases,por}' = 'duracion' then (
      select least(9, greatest(1, floor(extract(epoch from fin - inicio) / 60 / minutos + 0.5)))::integer
      from (select case when n > 0 then n else 45 end from privado.numero(ajustes #> '{clases,minutos}') n) m (minutos)
    )
    else 1
  end
$$;

/* Whatever puts something into a teacher's agenda calls one of these two first: of two that look at the same moment
   whether an hour is free, the second waits and sees what the first did. The lock is the teacher's own row, which also
   keeps him in his school meanwhile. */
create function privado.tomar_agenda(variadic profesores uuid[]) returns void
language sql as $$
  select from perfiles where id = any (profesores) order by id for no key update
$$;

-- The same for a slot that is there already, which it answers. Empty when it is gone.
create function privado.tomar_franja(p_franja uuid) returns franjas
language plpgsql as $$
declare
  profesor constant uuid := (select profesor_id from franjas where id = p_franja);
  f franjas;
begin
  perform privado.tomar_agenda(profesor);
  select * into f from franjas where id = p_franja and profesor_id = profesor for update;
  return f;
end $$;

-- Who teaches in a school, dropped teachers included. Heads who only direct and the office do not.
create function privado.profesores_en(escuela uuid) returns setof perfiles
language sql stable as $$
  select * from perfiles where autoescuela_id = escuela and rol in ('profesor', 'admin')
$$;

-- Does somebody give classes there now?
create function privado.ensena(profesor uuid, escuela uuid) returns boolean
language sql stable as $$
  select exists (select from privado.profesores_en(escuela) where id = profesor and estado = 'activo')
$$;

/* Also after he was dropped for good, which leaves a code for a name: the students whom he taught or was to teach, and
   their school, still have to know who it was. */
create function privado.quien_era(p perfiles) returns perfiles
language sql stable as $$
  select json_populate_record(p, (
    select json_strip_nulls(fila) from privado.archivo where persona = p.id and tabla = 'perfiles' order by id limit 1
  ))
$$;

-- What takes the place of a name that is to be forgotten: "Profesor 4F09AC".
create function privado.sin_nombre(oficio text) returns text
language sql as $$
  select oficio || ' ' || upper(left(gen_random_uuid()::text, 6))
$$;

create function privado.nombre_completo(a alumnos) returns text
language sql immutable as $$
  select trim(concat_ws(' ', a.nombre, a.apellidos))
$$;

-- Neither passed nor ended nor dropped: whom a school and a teacher count as their students.
create function privado.en_formacion(a alumnos) returns boolean
language sql immutable as $$
  select a.estado = 'activo' and a.fecha_fin is null
$$;

-- Classes to come. One that is being given may have begun before its hour.
create view privado.por_dar as
  select * from franjas f
  where alumno_id is not null and estado is null and inicio > now()
    and not exists (select from sesiones where franja_id = f.id);

/* Is the class being given? A lost phone never ends its own; one that records is heard of every ten minutes.
   The app has the same rule. */
create function privado.en_curso(s sesiones) returns boolean
language sql stable as $$
  select s.fin is null and s.actualizado_en > now() - interval '30 minutes'
$$;


-- 2. Own profile and account ------------------------------------------------------------------------------------------

-- Also for a closed account: the app signs out when it reads "baja".
create function mi_perfil()
returns table (
  id uuid, autoescuela_id uuid, nombre text, nombre_pila text, apellidos text, rol rol, estado estado_perfil,
  nickname text, email_contacto text, dni text, firma text, debe_cambiar_clave boolean
)
language sql stable security definer set search_path = public, pg_temp as $$
  select id, autoescuela_id, nombre, nombre_pila, apellidos, rol, estado, nickname, email_contacto, dni, firma,
    debe_cambiar_clave
  from perfiles
  where id = auth.uid()
$$;
comment on function mi_perfil is 'May be null: autoescuela_id, nombre_pila, apellidos, nickname, email_contacto, dni, firma';

-- The DNI is checked only when it changes: a new signature must be savable beside an old DNI.
create function guardar_mis_datos_ficha(p_dni text, p_firma text) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(privado.yo() is not null);
  perform privado.exigir(coalesce(length(p_firma), 0) <= 1000000, 'Esa firma es demasiado larga.');
  update perfiles
  set dni = privado.exigir_dni(p_dni, dni), firma = nullif(p_firma, '')
  where id = privado.yo();
end $$;

create function marcar_clave_cambiada() returns void
language sql security definer set search_path = public, pg_temp as $$
  select privado.exigir(privado.yo() is not null);
  update perfiles set debe_cambiar_clave = false where id = privado.yo()
$$;

-- A head starts to teach in a school of his, or stops teaching (null). His students keep him as their teacher.
create function doy_clases(p_autoescuela uuid) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(
    privado.rol() = 'admin' and (p_autoescuela is null or p_autoescuela = any (privado.dirijo())),
    'No diriges esa autoescuela.');
  update perfiles set autoescuela_id = p_autoescuela where id = privado.yo();
end $$;

create function que_dirijo() returns setof uuid
language sql stable security definer set search_path = public, pg_temp as $$
  select id from autoescuelas where id = any ((select privado.dirijo())::uuid[]) order by nombre
$$;

-- The signature under the school's certificates, those that still lack one included.
create function guardar_firma_director(p_ae uuid, p_nombre text, p_firma text) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(p_ae = any (privado.dirijo()));
  insert into privado.firmas_director as f (autoescuela_id, nombre, firma)
  select p_ae, coalesce(nullif(p_nombre, ''), nombre), nullif(p_firma, '') from perfiles where id = privado.yo()
  on conflict (autoescuela_id) do update
    set nombre = coalesce(nullif(p_nombre, ''), f.nombre), firma = excluded.firma;
  update certificados set firma = nullif(p_firma, '')
  where firma is null and alumno_id in (select id from alumnos where autoescuela_id = p_ae);
end $$;

-- The secret part of the address that a calendar subscribes to. A new one cuts every calendar off.
create function mi_enlace_calendario(p_nuevo boolean) returns text
language sql security definer set search_path = public, pg_temp as $$
  select privado.exigir(privado.yo() is not null);
  insert into privado.calendarios as c (perfil_id, token)
  values (privado.yo(), replace(gen_random_uuid()::text || gen_random_uuid(), '-', ''))
  on conflict (perfil_id) do update set token = case when p_nuevo then excluded.token else c.token end
  returning token
$$;

create function anotar_uso(p_donde text, p_que text) returns void
language sql security definer set search_path = public, pg_temp as $$
  insert into privado.usos (perfil_id, donde, que) values (privado.yo(), p_donde, p_que)
$$;

-- Asked before any sign-in.
create function version_app(p_plataforma text) returns table (ultima bigint, minima bigint)
language sql stable security definer set search_path = public, pg_temp as $$
  select ultima, minima from privado.versiones where plataforma = p_plataforma
$$;
comment on function version_app is 'May be null: minima';

-- Not "infinity" for the end of the ban: a hosted project can't read that.
create function privado.cerrar_cuenta(p_perfil uuid) returns void
language sql as $$
  update perfiles set estado = 'baja' where id = p_perfil;
  update auth.users set banned_until = now() + interval '100 years' where id = p_perfil;
  delete from auth.sessions where user_id = p_perfil;
  delete from privado.calendarios where perfil_id = p_perfil;
  delete from claves_chat where perfil_id = p_perfil;
$$;

/* What stays is a row without a person, because classes and notes refer to it. The e-mail becomes free for a new
   account. */
create function privado.olvidar_perfil(p_perfil uuid, p_oficio text) returns void
language sql as $$
  insert into privado.archivo (persona, tabla, fila)
  select id, 'perfiles', to_json(p) from perfiles p where id = p_perfil;
  update perfiles
  set nombre = privado.sin_nombre(p_oficio), nombre_pila = null, apellidos = null, nickname = null,
    email_contacto = null, dni = null, firma = null
  where id = p_perfil;
  update auth.users set email = id || '@cuentas.invalid' where id = p_perfil;
  select privado.cerrar_cuenta(p_perfil);
$$;

create function privado.dar_de_baja_profesor(p_perfil uuid) returns void
language sql as $$
  -- Nobody can end these any more: they lasted as long as something was recorded in them.
  update sesiones s
  set fin = greatest(
      inicio,
      (
        select to_timestamp(t::double precision / 1000) from (select puntos -> -1 ->> 't') ultimo (t)
        where t ~ '^[0-3]?\d{1,12}(\.\d+)?$' -- whatever a phone wrote there, up to the year 2096
      ),
      (select max(t) from eventos where sesion_id = s.id)
    ),
    puntos_simple = puntos
  where profesor_id = p_perfil and fin is null;
  update alumnos set profesor_id = null where profesor_id = p_perfil;
  delete from alumno_profesores where profesor_id = p_perfil;
  delete from admin_autoescuelas where admin_id = p_perfil;
  select privado.olvidar_perfil(p_perfil, 'Profesor');
$$;

-- The school must be able to prove for years what it taught, but nobody sees it in the app.
create function privado.guardar_alumno(p_alumno uuid) returns void
language sql as $$
  insert into privado.archivo (persona, tabla, fila)
  select p_alumno, 'alumnos', to_json(a) from alumnos a where id = p_alumno
  union all
  select p_alumno, 'sesiones', to_json(s) from sesiones s where alumno_id = p_alumno
  union all
  select p_alumno, 'eventos', to_json(e) from eventos e join sesiones s on s.id = e.sesion_id where alumno_id = p_alumno
  union all
  select p_alumno, 'notas_clase', to_json(n) from notas_clase n join sesiones s on s.id = n.sesion_id
  where alumno_id = p_alumno
  union all
  select p_alumno, 'examenes', to_json(e) from examenes e where alumno_id = p_alumno
  union all
  select p_alumno, 'clases_pagadas', to_json(c) from clases_pagadas c where alumno_id = p_alumno
  union all
  select p_alumno, 'certificados', to_json(c) from certificados c where alumno_id = p_alumno;
$$;

create function privado.archivar_alumno(p_alumno uuid) returns void
language sql as $$
  select privado.guardar_alumno(p_alumno);
  delete from alumnos where id = p_alumno;
$$;

-- What stays is a student without a name: the classes and exams count for the teachers and the school.
create function privado.olvidar_alumno(p_alumno uuid) returns void
language sql as $$
  select privado.guardar_alumno(p_alumno);
  update alumnos
  set nombre = privado.sin_nombre('Alumno'), estado = 'baja', perfil_id = null,
    apellidos = null, apellido1 = null, apellido2 = null, dni = null, email = null, notas = null,
    direccion = null, cp = null, poblacion = null, numero_matricula = null
  where id = p_alumno;
$$;

-- The kilometres, and that both had signed. A sealed row opens for who cancels its seal.
create function privado.ficha_anonima(ficha json) returns json
language sql immutable as $$
  select json_object_agg(clave, valor)
  from (
    select key, case when key like 'km%' then value else json_build_object('trazo', '', 'en', value -> 'en') end
    from json_each(ficha) where key in ('kmInicial', 'kmFinal', 'firmaAlumno', 'firmaProfesor')
    union all
    select 'anuladas', (
      coalesce((ficha -> 'anuladas')::jsonb, '[]') || to_jsonb(coalesce(ficha ->> 'huella', ''))
    )::json
    where ficha is not null
  ) f (clave, valor)
$$;

/* The same, and of the classes only what others count: when they were, how far they went, and that both had signed. The
   notes are emptied, not deleted: that phones would not hear of. */
create function privado.vaciar_alumno(p_alumno uuid) returns void
language sql as $$
  update franjas set nota = null where alumno_id = p_alumno; -- those to come are about to lose him
  select privado.olvidar_alumno(p_alumno);
  update sesiones
  set puntos = '[]', puntos_simple = '[]', nombre = null, habitos = null, vial = null, gps = null, pista = null,
    ficha = privado.ficha_anonima(ficha)
  where alumno_id = p_alumno;
  delete from eventos where sesion_id in (select id from sesiones where alumno_id = p_alumno);
  update notas_clase set texto = '', para_alumno = null
  where sesion_id in (select id from sesiones where alumno_id = p_alumno);
  update examenes set observaciones = null where alumno_id = p_alumno;
  update clases_pagadas set nota = null where alumno_id = p_alumno;
  delete from certificados where alumno_id = p_alumno;
  delete from mensajes where alumno_id = p_alumno;
$$;

/* The person's own wish to be deleted. Of a student only what others count stays; the classes that a teacher gave stay
   whole: they are the students' official record. */
create function solicitar_baja_cuenta() returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  yo perfiles;
begin
  select * into yo from perfiles where id = privado.yo();
  if not found then -- closed already: the first answer got lost
    return;
  end if;
  if yo.rol = 'superadmin' then
    raise exception 'La cuenta de la plataforma no se elimina desde la app.';
  end if;

  insert into avisos_direccion (autoescuela_id, texto)
  select escuela, format('«%s» ha pedido eliminar su cuenta.', yo.nombre)
  from (
    select yo.autoescuela_id
    union select autoescuela_id from admin_autoescuelas where admin_id = yo.id
    union select autoescuela_id from alumnos where perfil_id = yo.id
  ) e (escuela)
  where escuela is not null;

  case yo.rol
    when 'alumno' then
      perform privado.vaciar_alumno(id) from alumnos where perfil_id = yo.id;
      perform privado.olvidar_perfil(yo.id, 'Alumno');
    when 'gestion' then
      perform privado.cerrar_cuenta(yo.id);
    else
      perform privado.dar_de_baja_profesor(yo.id);
  end case;
end $$;


-- 3. The student's own data -------------------------------------------------------------------------------------------

-- The student who is asking; no row for everybody else.
create function privado.mi_alumno() returns setof alumnos
language sql stable as $$
  select * from alumnos where perfil_id = privado.yo() and privado.rol() = 'alumno'
$$;

/* A student's teachers, the main one first, without those who left. A head who has stopped teaching keeps her students:
   they still write to her, but book with whoever teaches in their school (`ensena`). */
create function privado.profesores_del_alumno(a alumnos)
returns table (id uuid, nombre text, principal boolean, ensena boolean)
language sql stable as $$
  select id, nombre, id is not distinct from a.profesor_id as principal,
    privado.ensena(id, a.autoescuela_id) as ensena
  from perfiles
  where estado = 'activo'
    and (id = a.profesor_id or id in (select profesor_id from alumno_profesores where alumno_id = a.id))
  order by principal desc, nombre
$$;

-- Null when the school has not switched the student app on.
create function mi_ficha_alumno() returns json
language sql stable security definer set search_path = public, pg_temp as $$
  select json_build_object(
    'alumno', json_build_object(
      'id', a.id, 'nombre', a.nombre, 'apellidos', a.apellidos,
      'fecha_fin', coalesce(a.fecha_fin, case a.estado -- for who was dropped it has ended too
        when 'baja' then (a.actualizado_en at time zone 'Europe/Madrid')::date
      end),
      'resultado_final', a.resultado_final, 'apto_examen', a.apto_examen),
    'autoescuela', e.nombre,
    'profesor', (select nombre from privado.profesores_del_alumno(a) where principal),
    'profesor_id', (select id from privado.profesores_del_alumno(a) where principal),
    'profesores', (select coalesce(json_agg(p), '[]') from privado.profesores_del_alumno(a) p),
    'proximas', (
      select coalesce(json_agg(f order by f.inicio), '[]')
      from (
        select f.id, f.inicio, f.fin, (privado.quien_era(p)).nombre as profesor, f.reservada_en is not null as reservada
        from franjas f join perfiles p on p.id = f.profesor_id
        where f.alumno_id = a.id and f.estado is null and f.fin > now()
          and not exists (select from sesiones s where s.franja_id = f.id and s.fin is not null)
      ) f
    ),
    'reglas', e.ajustes -> 'reservas',
    'modulos', e.ajustes -> 'modulos',
    'clases', json_build_object(
      'dadas', greatest(0, coalesce(a.clases_antes, 0) + (
        select coalesce(sum(privado.clases_de(inicio, fin, clases_consumidas, e.ajustes)), 0)
        from sesiones where alumno_id = a.id and tipo = 'practica'
      )),
      'pagadas', (select sum(clases) from clases_pagadas where alumno_id = a.id)
    ),
    -- The next call; without one, how the last one ended.
    'examen', (
      select json_build_object('fecha', fecha, 'resultado', resultado, 'prueba', prueba)
      from examenes where alumno_id = a.id
      order by case when resultado = 'pendiente' and fecha >= privado.hoy() then fecha end, fecha desc
      limit 1
    )
  )
  from privado.mi_alumno() a join autoescuelas e on e.id = a.autoescuela_id
  where privado.modulo(e.ajustes, 'app_alumno')
$$;

-- Of a note only the student's part leaves the server.
create function mis_clases() returns json
language sql stable security definer set search_path = public, pg_temp as $$
  select coalesce(json_agg(c order by c.inicio desc), '[]')
  from (
    select s.id, s.inicio, s.fin, s.metros, (privado.quien_era(p)).nombre as profesor, n.para_alumno,
      s.ficha ->> 'firmaAlumno' is not null and s.ficha ->> 'firmaProfesor' is not null as firmada,
      s.habitos, s.prueba, s.pista,
      (
        select coalesce(json_agg(e order by e.t, e.id), '[]')
        from (select id, t, lat, lng, tipo, gravedad, nota from eventos where sesion_id = s.id) e
      ) as eventos
    from privado.mi_alumno() a
    join sesiones s on s.alumno_id = a.id
    left join perfiles p on p.id = s.profesor_id
    left join notas_clase n on n.sesion_id = s.id
    where s.tipo = 'practica' and s.fin is not null
  ) c
$$;

create function mi_clase(p_sesion uuid) returns json
language sql stable security definer set search_path = public, pg_temp as $$
  select json_build_object('puntos', coalesce((
    select case when json_array_length(s.puntos_simple) >= 2 then s.puntos_simple else s.puntos end
    from privado.mi_alumno() a join sesiones s on s.alumno_id = a.id
    where s.id = p_sesion
  ), '[]'))
$$;

/* Null, not an empty list, for a student without vouchers: the screen then says so. A correction that makes the classes
   had fewer (`antes` below 0) takes its tickets back from the oldest ones. */
create function mis_tickets() returns json
language sql stable security definer set search_path = public, pg_temp as $$
  select json_build_object(
    'bonos', (
      select json_agg(json_build_object('clases', clases, 'fecha', fecha) order by fecha, id)
      from clases_pagadas where alumno_id = a.id
    ),
    'antes', coalesce(a.clases_antes, 0),
    'clases', (
      select coalesce(json_agg(c order by c.inicio), '[]')
      from (
        select s.id, s.inicio, s.fin,
          greatest(0, least(vale, sum(vale) over (order by s.inicio, s.id) + least(0, a.clases_antes))) as vale,
          coalesce((privado.quien_era(p)).nombre, '') as profesor, s.ficha ->> 'firmaAlumno' is not null as firmada
        from sesiones s
        cross join privado.clases_de(s.inicio, s.fin, s.clases_consumidas, e.ajustes) vale
        left join perfiles p on p.id = s.profesor_id
        where s.alumno_id = a.id and s.tipo = 'practica' and s.fin is not null
      ) c
    )
  )
  from privado.mi_alumno() a join autoescuelas e on e.id = a.autoescuela_id
  where exists (select from clases_pagadas where alumno_id = a.id)
$$;


-- 4. Booking by students ----------------------------------------------------------------------------------------------

-- "9:05" and "09:05:00"; null when it is no hour.
create function privado.hora(texto text) returns interval
language sql immutable as $$
  select substring(texto from '^(?:[01]?\d|2[0-3]):[0-5]\d')::interval
$$;

/* When the teacher of a free row is at an exam around that time: whoever is set to go along, or else the student's own
   teacher. The agenda shows it so. */
create function privado.en_examen(libre franjas, dura interval) returns tstzmultirange
language sql stable as $$
  select coalesce(range_agg(tstzrange(inicio, case when acaba > inicio then acaba else inicio + dura end)), '{}')
  from examenes e
  join alumnos a on a.id = e.alumno_id
  cross join lateral (
    select (fecha + privado.hora(hora)) at time zone 'Europe/Madrid',
      (fecha + privado.hora(hora_fin)) at time zone 'Europe/Madrid'
  ) h (inicio, acaba)
  where e.autoescuela_id = libre.autoescuela_id and coalesce(e.profesor_id, a.profesor_id) = libre.profesor_id
    and resultado = 'pendiente' and inicio is not null
    and fecha between libre.inicio::date - 2 and libre.fin::date + 1
$$;

/* The classes that a free row can take, one after another, with the school's pause between them and to what is there
   before and after. A class in another slot needs none: a timetable puts them side by side on purpose. `p_inicio`: only the
   one that begins then. Since a phone read the list others may have booked, and the rest of the morning is divided anew:
   what is still free can be had all the same.
   PostgreSQL expects some thousands of them in each row, and would compile the query for far longer than it runs: whoever
   asks this sets `jit` off. */
create function privado.comienzos(libre franjas, ajustes jsonb, p_inicio timestamptz default null)
returns table (inicio timestamptz, fin timestamptz)
language sql stable as $$
  select desde, desde + duracion
  from privado.agenda(ajustes)
  cross join privado.en_examen(libre, examen) examenes
  cross join unnest(privado.horas(libre) - examenes) rato
  cross join lateral (
    select greatest(lower(rato), max(acaba) filter (where acaba <= lower(rato)) + margen),
      least(upper(rato), min(empieza) filter (where empieza >= upper(rato)) - margen)
    from (
      select f.inicio, f.fin from franjas f
      where f.profesor_id = libre.profesor_id and f.alumno_id is not null and f.estado is null
        and f.inicio between libre.inicio - interval '2 days' and libre.fin + margen
        and (select coalesce(bool_or(hueco_id = libre.hueco_id), true) from privado.tapadas where clase_id = f.id)
      union all select lower(e), upper(e) from unnest(examenes) e
    ) o (empieza, acaba)
  ) p (primero, tope)
  cross join generate_series(
    coalesce(p_inicio, primero), least(p_inicio, tope - duracion), duracion + margen) desde
  where desde >= primero
$$;

-- The free slots of those who teach the student; none once the training is over.
create function privado.reservables(a alumnos) returns setof franjas
language sql stable as $$
  select * from franjas
  where alumno_id is null and autoescuela_id = a.autoescuela_id and privado.en_formacion(a)
    and profesor_id in (select id from privado.profesores_del_alumno(a) where ensena)
$$;

-- Several rows may share one slot: each is a class that fits into it.
create function mis_huecos(p_desde timestamptz, p_hasta timestamptz, p_profesor uuid default null)
returns table (id uuid, inicio timestamptz, fin timestamptz, profesor text, profesor_id uuid)
language sql stable security definer set search_path = public, pg_temp set jit = off as $$
  select f.hueco_id, c.inicio, c.fin, p.nombre, p.id
  from privado.mi_alumno() a
  join autoescuelas e on e.id = a.autoescuela_id and privado.modulo(e.ajustes, 'reservas')
  cross join privado.reglas(e.ajustes) r
  join privado.reservables(a) f on f.inicio < p_hasta and f.fin > greatest(p_desde, now())
  join perfiles p on p.id = f.profesor_id
  cross join privado.comienzos(f, e.ajustes) c
  where (p_profesor is null or p.id = p_profesor)
    and c.inicio >= p_desde and c.inicio < p_hasta
    and c.inicio >= now() + r.antelacion_horas * interval '1 hour'
    and c.inicio < privado.medianoche(privado.hoy() + r.dias_vista + 1)
  order by c.inicio, p.nombre
$$;

/* Puts a class into free time. One that takes a whole row also takes its place, unless it has a name of its own: a phone
   that asks again may know only the row. */
create function privado.ocupar(
  libre franjas, p_inicio timestamptz, p_fin timestamptz, p_alumno uuid, p_reservada_en timestamptz default null,
  p_nueva uuid default null
) returns void
language plpgsql as $$
begin
  if p_nueva is null and (p_inicio, p_fin) = (libre.inicio, libre.fin) then
    update franjas set alumno_id = p_alumno, reservada_en = p_reservada_en where id = libre.id;
  else
    insert into franjas (id, autoescuela_id, profesor_id, inicio, fin, vehiculo_id, nota, alumno_id, reservada_en)
    values (coalesce(p_nueva, gen_random_uuid()), libre.autoescuela_id, libre.profesor_id, p_inicio, p_fin,
      libre.vehiculo_id, libre.nota, p_alumno, p_reservada_en);
  end if;
end $$;

/* `p_franja`, a slot out of the list, says whose the hour is. Whatever has become of the slot since, who is free then can
   be booked. */
create function reservar_clase(p_franja uuid, p_inicio timestamptz default null) returns void
language plpgsql security definer set search_path = public, pg_temp set jit = off as $$
declare
  yo alumnos;
  ajustes jsonb;
  r record;
  profesor constant uuid := (select profesor_id from privado.huecos where id = p_franja);
  clase record;
begin
  -- Locked, so that two phones of one student can't pass a limit together.
  select * into yo from alumnos where id = (select id from privado.mi_alumno()) for no key update;
  perform privado.tomar_agenda(profesor); -- of two students the second waits, and finds it taken
  -- Asked for again, because the answer got lost: it stands, whatever the rules say by now.
  if exists (
    select from franjas
    where alumno_id = yo.id and profesor_id = profesor and estado is null and reservada_en is not null
      and inicio = coalesce(p_inicio, (select inicio from franjas where id = p_franja))
  ) then
    return;
  end if;

  select e.ajustes into ajustes from autoescuelas e where id = yo.autoescuela_id;
  if not privado.modulo(ajustes, 'reservas') then
    raise exception 'Tu autoescuela no tiene activadas las reservas.';
  end if;
  select * into r from privado.reglas(ajustes);

  select f as libre, c.* into clase
  from privado.reservables(yo) f cross join privado.comienzos(f, ajustes, p_inicio) c
  where f.profesor_id = profesor and (f.hueco_id = p_franja or p_inicio is not null) and c.inicio > now()
  order by c.inicio
  limit 1;
  if clase.inicio is null then
    raise exception 'Ese hueco ya no está libre. Elige otro.';
  end if;

  if clase.inicio < now() + r.antelacion_horas * interval '1 hour' then
    raise exception 'Se reserva con al menos % de antelación.', privado.cuantas(r.antelacion_horas, 'hora', 'horas');
  end if;
  if clase.inicio >= privado.medianoche(privado.hoy() + r.dias_vista + 1) then
    raise exception 'Solo se puede reservar hasta % vista.', privado.cuantas(r.dias_vista, 'día', 'días');
  end if;
  if r.a_la_vez <= (
    select count(*) from franjas
    where alumno_id = yo.id and reservada_en is not null and estado is null and inicio > now()
  ) then
    raise exception 'Ya tienes %: es el máximo a la vez.',
      privado.cuantas(r.a_la_vez, 'clase pendiente', 'clases pendientes');
  end if;
  if r.por_semana > 0 and r.por_semana <= (
    select count(*) from franjas
    where alumno_id = yo.id and reservada_en is not null and estado is distinct from 'anulada'
      and date_trunc('week', inicio at time zone 'Europe/Madrid')
        = date_trunc('week', clase.inicio at time zone 'Europe/Madrid')
  ) then
    raise exception 'Ya has reservado % esa semana: es el máximo.', privado.cuantas(r.por_semana, 'clase', 'clases');
  end if;
  if exists (
    select from franjas where alumno_id = yo.id and estado is null and inicio < clase.fin and fin > clase.inicio
  ) then
    raise exception 'Ya tienes una clase a esa hora.';
  end if;

  perform privado.ocupar(clase.libre, clase.inicio, clase.fin, yo.id, now());
end $$;

-- The hour becomes free for somebody else. A booking that is gone, or was never the caller's, needs no cancelling.
create function cancelar_reserva(p_franja uuid) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  clase franjas := privado.tomar_franja(p_franja);
  horas integer;
begin
  if (clase.alumno_id = (select id from privado.mi_alumno()) and clase.estado is null) is not true then
    return;
  end if;
  if clase.reservada_en is null then
    raise exception 'Esta clase la puso tu autoescuela: pídele que la cambie.';
  end if;
  select anular_horas into horas from autoescuelas, privado.reglas(ajustes) where id = clase.autoescuela_id;
  if clase.inicio <= now() + horas * interval '1 hour' then
    raise exception 'Solo se puede anular hasta % antes.', privado.cuantas(horas, 'hora', 'horas');
  end if;
  update franjas set alumno_id = null where id = clase.id;
end $$;


-- 5. Agenda -----------------------------------------------------------------------------------------------------------

-- May the caller change slots ('huecos'), or who has them ('alumnos'), in that school?
create function privado.puede(escuela uuid, que text) returns boolean
language sql stable as $$
  select escuela = any (privado.dirijo()) or exists (
    select from autoescuelas
    where id = escuela and id = privado.mi_escuela()
      and privado.modulo(ajustes, 'agenda') and privado.modulo(ajustes, que || '_profesor')
  )
$$;

-- Teachers change their own agenda, heads any of their schools.
create function privado.exigir_agenda(escuela uuid, profesor uuid, que text) returns void
language plpgsql as $$
begin
  perform privado.exigir(
    escuela = any (privado.dirijo()) or (profesor = privado.yo() and escuela = privado.mi_escuela()));
  perform privado.exigir(privado.puede(escuela, que), case que
    when 'huecos' then 'Tu autoescuela no deja que los profesores cambien su agenda desde la app.'
    else 'Tu autoescuela no deja que los profesores pongan alumnos desde la app.'
  end);
end $$;

create function privado.exigir_profesor(escuela uuid, profesor uuid) returns void
language plpgsql as $$
begin
  if not privado.ensena(profesor, escuela) then
    raise exception 'Ese profesor no es de tu autoescuela.';
  end if;
end $$;

-- Who gets a student teaches there.
create function privado.exigir_alumno(escuela uuid, alumno uuid, profesor uuid) returns void
language plpgsql as $$
begin
  if not exists (select from alumnos where id = alumno and autoescuela_id = escuela) then
    raise exception 'Ese alumno no es de tu autoescuela.';
  end if;
  perform privado.exigir_profesor(escuela, profesor);
end $$;

create function privado.exigir_horas(inicio timestamptz, fin timestamptz) returns void
language plpgsql as $$
begin
  if fin <= inicio then
    raise exception 'La hora de fin tiene que ser después de la de inicio.';
  end if;
  if extract(year from inicio) not between 2000 and 2100 then
    raise exception 'Esa fecha no es posible.';
  end if;
  if fin - inicio > interval '1 day' then
    raise exception 'Una clase o un hueco dura un día como mucho.';
  end if;
end $$;

/* Does the teacher have another class then? Free time stands in nobody's way, nor does a class marked as missed or
   cancelled. */
create function privado.choca(profesor uuid, p_inicio timestamptz, p_fin timestamptz, salvo uuid) returns boolean
language sql stable as $$
  select exists (
    select from franjas
    where profesor_id = profesor and alumno_id is not null and estado is null and inicio < p_fin and fin > p_inicio
      and inicio > p_inicio - interval '1 day' -- none lasts longer
      and id is distinct from salvo
  )
$$;

create function privado.exigir_sitio(profesor uuid, p_inicio timestamptz, p_fin timestamptz, salvo uuid) returns void
language plpgsql as $$
begin
  if privado.choca(profesor, p_inicio, p_fin, salvo) then
    raise exception 'A esa hora ya % otra cosa en la agenda.',
      case when profesor = privado.yo() then 'tienes' else 'hay' end;
  end if;
end $$;

-- Takes a slot of an agenda that the caller may change. Empty when it is gone.
create function privado.mi_franja(p_franja uuid, que text, p_version timestamptz) returns franjas
language plpgsql as $$
declare
  f franjas := privado.tomar_franja(p_franja);
begin
  if f.id is not null then
    -- A head has given it to a colleague since the caller's phone read it.
    if f.profesor_id <> privado.yo() and f.autoescuela_id <> all (privado.dirijo()) and f.actualizado_en <> p_version then
      raise exception 'agenda_cambiada';
    end if;
    perform privado.exigir_agenda(f.autoescuela_id, f.profesor_id, que);
  end if;
  return f;
end $$;

/* The phone names the version that it shows. When the slot is not what it was, the phone reads the agenda again instead
   of overwriting what somebody else did. */
create function privado.exigir_version(f franjas, p_version timestamptz) returns void
language plpgsql as $$
begin
  if f.id is null or f.actualizado_en <> p_version then
    raise exception 'agenda_cambiada';
  end if;
end $$;

/* Is it there already? Whoever gets no answer asks again. `nueva` is the name that the phone gave it: when something else
   stands under it, a word was changed before the second try. The phone then shows what stands there; nothing is added. */
create function privado.ya_puesta(
  nueva uuid, profesor uuid, p_inicio timestamptz, p_fin timestamptz, alumno uuid
) returns boolean
language plpgsql as $$
begin
  if exists (
    select from franjas
    where (profesor_id, inicio, fin) = (profesor, p_inicio, p_fin) and alumno_id is not distinct from alumno
      and estado is null
  ) then
    return true;
  elsif exists (select from franjas where id = nueva) then
    raise exception 'agenda_cambiada';
  end if;
  return false;
end $$;

/* A new slot (`p_id` null), which the phone may name, or new hours for one. The sheet that changes hours knows no
   student: null keeps the one who is there, with car, note, mark and booking. A new class in a free slot has the slot's
   car and note. */
create function profesor_guardar_hueco(
  p_ae uuid, p_id uuid, p_inicio timestamptz, p_fin timestamptz, p_alumno uuid, p_version timestamptz,
  p_nueva uuid default null, p_profesor uuid default null
) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  profesor uuid := coalesce(p_profesor, privado.yo());
  f franjas;
begin
  if p_id is null then
    perform privado.tomar_agenda(profesor);
    perform privado.exigir_agenda(p_ae, profesor, 'huecos');
    perform privado.exigir_profesor(p_ae, profesor);
  else
    f := privado.mi_franja(p_id, 'huecos', p_version);
    profesor := f.profesor_id;
  end if;
  if p_alumno is not null then
    perform privado.exigir_agenda(p_ae, profesor, 'alumnos');
    perform privado.exigir_alumno(p_ae, p_alumno, profesor);
  end if;
  perform privado.exigir_horas(p_inicio, p_fin);

  if p_id is not null then
    if (f.inicio, f.fin) = (p_inicio, p_fin) and f.alumno_id is not distinct from coalesce(p_alumno, f.alumno_id) then
      return;
    end if;
    perform privado.exigir_version(f, p_version);
    perform privado.exigir_sitio(profesor, p_inicio, p_fin, p_id);
    update franjas set inicio = p_inicio, fin = p_fin where id = p_id;
    if p_alumno is not null then
      update franjas set alumno_id = p_alumno, estado = null, reservada_en = null
      where id = p_id and alumno_id is distinct from p_alumno;
    end if;
    return;
  end if;

  if privado.ya_puesta(p_nueva, profesor, p_inicio, p_fin, p_alumno) then
    return;
  end if;
  perform privado.exigir_sitio(profesor, p_inicio, p_fin, null);
  select * into f from franjas
  where profesor_id = profesor and autoescuela_id = p_ae and alumno_id is null and p_alumno is not null
    and inicio <= p_inicio and fin >= p_fin;
  insert into franjas (id, autoescuela_id, profesor_id, inicio, fin, alumno_id, vehiculo_id, nota)
  values (coalesce(p_nueva, gen_random_uuid()), p_ae, profesor, p_inicio, p_fin, p_alumno, f.vehiculo_id, f.nota);
end $$;

create function profesor_poner_alumno(
  p_franja uuid, p_alumno uuid, p_inicio timestamptz, p_fin timestamptz, p_version timestamptz,
  p_nueva uuid default null
) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  hueco franjas := privado.mi_franja(p_franja, 'alumnos', p_version);
  -- A class that filled the slot has taken its place.
  profesor constant uuid := coalesce(hueco.profesor_id, (select profesor_id from franjas where id = p_nueva));
begin
  if privado.ya_puesta(p_nueva, profesor, p_inicio, p_fin, p_alumno) then
    return;
  end if;
  perform privado.exigir_version(hueco, p_version);
  if hueco.alumno_id is not null then
    raise exception 'agenda_cambiada';
  end if;
  perform privado.exigir_alumno(hueco.autoescuela_id, p_alumno, hueco.profesor_id);
  perform privado.exigir_horas(p_inicio, p_fin);
  perform privado.exigir_sitio(hueco.profesor_id, p_inicio, p_fin, null);
  if p_inicio < hueco.inicio or p_fin > hueco.fin then
    raise exception 'Esa clase no cabe en el hueco.';
  end if;
  perform privado.ocupar(hueco, p_inicio, p_fin, p_alumno, null, p_nueva);
end $$;

create function profesor_borrar_hueco(p_franja uuid, p_version timestamptz) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  hueco franjas := privado.mi_franja(p_franja, 'huecos', p_version);
begin
  if hueco.id is null then
    return;
  end if;
  perform privado.exigir_version(hueco, p_version);
  if hueco.alumno_id is not null then
    raise exception 'agenda_cambiada';
  end if;
  delete from franjas where id = hueco.id;
end $$;

-- Leaves no trace. A class that did not take place is marked instead (`marcar_clase`).
create function profesor_quitar_alumno(p_franja uuid, p_version timestamptz) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  clase franjas := privado.mi_franja(p_franja, 'alumnos', p_version);
begin
  if clase.alumno_id is null then
    return;
  end if;
  perform privado.exigir_version(clase, p_version);
  update franjas set alumno_id = null where id = clase.id;
end $$;

/* Heads write any teacher's slots, all rows or none: {id, profesor_id, inicio, fin, alumno_id, vehiculo_id, nota,
   actualizado_en}. A class may lie over another one: `p_encima` says that the head knows of it. */
create function guardar_franjas(p_ae uuid, p_filas jsonb, p_encima boolean default true) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  fila franjas; -- as sent
  antes franjas; -- as stored; all null for a new slot
  igual franjas; -- the same at the same hour, be it this one or another
  nueva boolean; -- a class or slot that wasn't there, perhaps in a free slot that was
begin
  perform privado.exigir(p_ae = any (privado.dirijo()));
  perform privado.tomar_agenda(variadic array(
    select profesor_id from jsonb_populate_recordset(null::franjas, p_filas)
    union select f.profesor_id from franjas f join jsonb_populate_recordset(null::franjas, p_filas) using (id)));
  for fila in select * from jsonb_populate_recordset(null::franjas, p_filas) loop
    select * into antes from franjas where id = fila.id for update;
    perform privado.exigir(antes.id is null or antes.autoescuela_id = p_ae);
    nueva := antes.id is null or (antes.alumno_id is null and fila.alumno_id is not null);
    select * into igual from franjas
    where (autoescuela_id, profesor_id, inicio, fin) = (p_ae, fila.profesor_id, fila.inicio, fila.fin)
      and alumno_id is not distinct from fila.alumno_id and (estado is null or id = fila.id)
    order by id = fila.id desc
    limit 1;
    if fila.alumno_id is null and antes.profesor_id = fila.profesor_id
      and privado.horas(antes) <@ privado.horas(fila)
      and privado.horas(fila) <@ privado.horas_de_hueco(antes.hueco_id) then
      igual := antes; -- what it lacks is under a class
    end if;
    -- Asked again, because the answer got lost: it is there already, and so was the rest, whatever became of it since.
    if (nueva or igual.id = fila.id) and igual.id is not null
      and (igual.vehiculo_id, igual.nota) is not distinct from (fila.vehiculo_id, fila.nota) then
      exit when antes.actualizado_en is distinct from fila.actualizado_en;
      continue;
    end if;
    if antes.actualizado_en is distinct from fila.actualizado_en then
      raise exception 'agenda_cambiada';
    end if;

    perform privado.exigir_horas(fila.inicio, fila.fin);
    -- What was there already may stay, also when it has left the school.
    if fila.profesor_id is distinct from antes.profesor_id then
      perform privado.exigir_profesor(p_ae, fila.profesor_id);
    end if;
    if fila.alumno_id is distinct from antes.alumno_id and fila.alumno_id is not null then
      perform privado.exigir_alumno(p_ae, fila.alumno_id, fila.profesor_id);
    end if;
    if fila.vehiculo_id is distinct from antes.vehiculo_id and fila.vehiculo_id is not null
      and not exists (select from vehiculos where id = fila.vehiculo_id and autoescuela_id = p_ae) then
      raise exception 'Ese vehículo no es de tu autoescuela.';
    end if;
    if not p_encima and fila.alumno_id is not null and (
      nueva or (fila.profesor_id, fila.inicio, fila.fin) <> (antes.profesor_id, antes.inicio, antes.fin)
    ) and privado.choca(fila.profesor_id, fila.inicio, fila.fin, fila.id) then
      raise exception 'agenda_ocupada';
    end if;
    -- Nobody lays a student's class over itself: the form is an older app's, which named it anew for the second try.
    if igual.id <> fila.id then
      raise exception 'A esa hora ya hay otra cosa en la agenda.';
    end if;

    insert into franjas as f (id, autoescuela_id, profesor_id, inicio, fin, alumno_id, vehiculo_id, nota)
    values (fila.id, p_ae, fila.profesor_id, fila.inicio, fila.fin, fila.alumno_id, fila.vehiculo_id, fila.nota)
    on conflict (id) do update
      set profesor_id = excluded.profesor_id, inicio = excluded.inicio, fin = excluded.fin,
        alumno_id = excluded.alumno_id, vehiculo_id = excluded.vehiculo_id, nota = excluded.nota,
        -- Mark and booking are the student's, not the hour's.
        estado = case when excluded.alumno_id = f.alumno_id then f.estado end,
        reservada_en = case when excluded.alumno_id = f.alumno_id then f.reservada_en end;
  end loop;
end $$;

-- A head takes anything out of the agenda, as she saw it.
create function borrar_franja(p_franja uuid, p_version timestamptz) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  f franjas := privado.tomar_franja(p_franja);
begin
  if f.id is null then
    return;
  end if;
  perform privado.exigir(f.autoescuela_id = any (privado.dirijo()), 'Solo la dirección borra clases de la agenda.');
  perform privado.exigir_version(f, p_version);
  delete from franjas where id = f.id;
end $$;

/* "no_vino", "anulada", or null to take the mark back, unless somebody else has got the hour. Teachers mark their own
   classes whatever the switches say. `p_alumno` is whom they mean: the class may have changed hands. */
create function marcar_clase(p_franja uuid, p_estado text, p_nota text default null, p_alumno uuid default null)
returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  clase franjas := privado.tomar_franja(p_franja);
begin
  if clase.id is null then
    raise exception 'Esa clase ya no está en la agenda.';
  end if;
  perform privado.exigir(
    clase.autoescuela_id = any (privado.dirijo())
    or (clase.profesor_id = privado.yo() and clase.autoescuela_id = privado.mi_escuela()));
  if coalesce(clase.alumno_id <> p_alumno, p_alumno is not null) then
    raise exception 'agenda_cambiada';
  end if;
  if clase.alumno_id is null then
    raise exception 'Ese hueco no tiene alumno.';
  end if;
  if p_estado is null and clase.estado is not null then
    perform privado.exigir_sitio(clase.profesor_id, clase.inicio, clase.fin, clase.id);
  end if;
  update franjas set estado = p_estado, nota = coalesce(p_nota, nota) where id = clase.id;
end $$;


-- 6. Classes, exams, record sheet -------------------------------------------------------------------------------------

/* The faults of a class that a phone has changed: those that are not in the list are gone. Without the changed ids the
   list is all that there is. Other phones fetch faults only for classes that changed, so the class gets a new version. */
create function sincronizar_eventos(p_sesion uuid, p_eventos jsonb, p_cambiados uuid[] default null) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  escuela uuid;
  alumno uuid;
  enviados eventos[];
  quitados integer;
  puestos integer;
begin
  select autoescuela_id, alumno_id into escuela, alumno
  from sesiones where id = p_sesion and profesor_id = privado.yo() for update;
  perform privado.exigir(found and privado.rol() is not null);

  select array_agg(e) into enviados
  from jsonb_array_elements(p_eventos) fila,
    jsonb_populate_record(null::eventos,
      fila || jsonb_build_object('sesion_id', p_sesion, 'autoescuela_id', escuela)) e;
  if privado.al_archivo(alumno, 'eventos', variadic array(select to_json(e) from unnest(enviados) e)) then
    return;
  end if;
  -- A changed fault goes and comes back.
  delete from eventos e
  where sesion_id = p_sesion and (p_cambiados is null or id = any (p_cambiados)) and e <> all (coalesce(enviados, '{}'));
  get diagnostics quitados = row_count;
  insert into eventos select * from unnest(enviados) on conflict (id) do nothing;
  get diagnostics puestos = row_count;

  if quitados + puestos > 0 then
    update sesiones set actualizado_en = privado.ahora() where id = p_sesion;
  end if;
end $$;

-- Whole lines: a longer remark may begin like a shorter one.
create function privado.contiene(texto text, lineas text) returns boolean
language sql immutable as $$
  select strpos(E'\n' || texto || E'\n', E'\n' || lineas || E'\n') > 0
$$;

/* A remark on a student from who can't change him any more, because one of them had moved before the phone had coverage; or
   one that has no other place. It joins those that are there, and does so once. */
create function anotar_alumno(p_alumno uuid, p_notas text, p_en timestamptz) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  antes text;
begin
  perform privado.exigir(exists (
    select from privado.escuelas_de(p_alumno)
    where p_en < hasta + interval '1 day' and privado.daba_clase(autoescuela_id, p_en)
  ));
  if privado.al_archivo(p_alumno, 'alumnos', json_build_object('id', p_alumno, 'notas', p_notas)) then
    return;
  end if;
  select notas into antes from alumnos where id = p_alumno for no key update;
  update alumnos
  set notas = case
    when privado.contiene(antes, p_notas) then antes
    when privado.contiene(p_notas, antes) then p_notas
    else concat_ws(E'\n', antes, nullif(p_notas, ''))
  end
  where id = p_alumno;
end $$;

-- Heads always; teachers, where the school lets them, once the day has come and only whether the student passed. What a
-- teacher said already may be said again.
create function poner_resultado_examen(p_examen uuid, p_resultado text, p_observaciones text) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  update examenes x
  set resultado = p_resultado, observaciones = p_observaciones
  from autoescuelas e
  where x.id = p_examen and e.id = x.autoescuela_id and (
    e.id = any (privado.dirijo())
    or (
      e.id = privado.mi_escuela() and privado.modulo(e.ajustes, 'examen_profesor')
      and x.resultado in ('pendiente', p_resultado) and x.fecha <= privado.hoy() and p_resultado in ('apto', 'no_apto')
    )
  );
  perform privado.exigir(found, case
    when exists (
      select from examenes where id = p_examen and autoescuela_id = privado.mi_escuela() and resultado <> 'pendiente'
    ) then 'Ya tiene un resultado apuntado: si no es el bueno, lo corrige la oficina.'
    else 'Los resultados los apunta la oficina.'
  end);
end $$;

-- What the official sheet prints of the teacher.
create function profesor_para_ficha(p_id uuid) returns table (id uuid, nombre text, dni text, firma text)
language sql stable security definer set search_path = public, pg_temp as $$
  select p.id, era.nombre, era.dni, p.firma
  from perfiles p cross join privado.quien_era(p) era
  where p.id = p_id and (p.id = any (privado.companeros()) or privado.staff())
$$;
comment on function profesor_para_ficha is 'May be null: dni, firma';

-- Heads and staff see everything, colleagues who it is, anybody else nobody.
create function profesores_de(p_ae uuid)
returns table (
  id uuid, nombre text, nombre_pila text, apellidos text, nickname text, email_contacto text, dni text,
  estado estado_perfil, rol rol, debe_cambiar_clave boolean
)
language sql stable security definer set search_path = public, pg_temp as $$
  select p.id, p.nombre, todo.nombre_pila, todo.apellidos, todo.nickname, todo.email_contacto, todo.dni, p.estado,
    p.rol, todo.debe_cambiar_clave
  from privado.profesores_en(p_ae) p
  left join perfiles todo
    on todo.id = p.id and (p_ae = any ((select privado.dirijo())::uuid[]) or (select privado.staff()))
  where todo.id is not null or p_ae = (select privado.mi_escuela())
  order by p.nombre
$$;
comment on function profesores_de is 'May be null: nombre_pila, apellidos, nickname, email_contacto, dni, debe_cambiar_clave';

-- Everybody who teaches or has taught in a school. Its agenda still has classes of those who left.
create function nombres_profesores(p_ae uuid) returns table (id uuid, nombre text)
language sql stable security definer set search_path = public, pg_temp as $$
  select p.id, (privado.quien_era(p)).nombre
  from perfiles p
  where p.id in (select perfil_id from privado.pasos where autoescuela_id = p_ae) and p_ae = any (privado.veo())
$$;

/* Students who have gone to another school. Their classes of before are still in the old one's agenda, and in that of a
   teacher who has left himself. */
create function nombres_alumnos(p_ids uuid[]) returns table (id uuid, nombre text)
language sql stable security definer set search_path = public, pg_temp as $$
  select a.id, privado.nombre_completo(a)
  from alumnos a
  where a.id = any (p_ids) and (
    exists (
      select from privado.mudanzas m
      where m.alumno_id = a.id and m.autoescuela_id = any ((select privado.veo())::uuid[])
    )
    or exists (select from sesiones s where s.alumno_id = a.id and s.profesor_id = (select privado.yo()))
  )
$$;

-- The letter of a DNI follows from its number; that of an NIE too, with X, Y, Z read as 0, 1, 2.
create function privado.dni_valido(dni text) returns boolean
language sql immutable as $$
  select case when dni ~ '^[0-9XYZ][0-9]{7}[A-Z]$' then
    right(dni, 1) = substr('TRWAGMYFPDXBNJZSQVHLCKE', translate(left(dni, 8), 'XYZ', '012')::integer % 23 + 1, 1)
  else false end
$$;

create function privado.limpiar_dni(dni text) returns text
language sql immutable as $$
  select nullif(regexp_replace(upper(dni), '[\s.-]', '', 'g'), '')
$$;

-- As it is stored; null when there is none. What was there before may stay.
create function privado.exigir_dni(dni text, antes text default null) returns text
language plpgsql immutable as $$
declare
  limpio constant text := privado.limpiar_dni(dni);
begin
  if limpio is distinct from privado.limpiar_dni(antes) and limpio is not null and not privado.dni_valido(limpio) then
    raise exception 'El DNI/NIE no es válido: revisa los números y la letra.';
  end if;
  return limpio;
end $$;

create function guardar_dni_profesor(p_perfil uuid, p_dni text) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(
    privado.staff() or exists (select from perfiles where id = p_perfil and autoescuela_id = any (privado.dirijo())));
  perform privado.exigir(
    exists (select from perfiles where id = p_perfil and estado = 'activo'), 'Ese profesor está de baja.');
  update perfiles set dni = privado.exigir_dni(p_dni) where id = p_perfil;
end $$;


-- 7. Chat -------------------------------------------------------------------------------------------------------------

/* Everybody whom the caller may write to, also before the first message: a student must reach a new teacher. Besides,
   the conversations with former ones, to be read only. */
create function mis_chats()
returns table (alumno_id uuid, otro uuid, nombre text, sin_leer integer, activo boolean, ultimo timestamptz)
language sql stable security definer set search_path = public, pg_temp as $$
  select a.id, p.id,
    case p.rol when 'alumno' then privado.nombre_completo(a) else (privado.quien_era(p)).nombre end as nombre,
    sum(sin_leer)::integer, bool_or(activo), max(en) as ultimo
  from (
    select alumno_id, case alumno when yo then profesor else alumno end, true, 0, null
    from privado.yo() yo, privado.parejas
    where yo in (alumno, profesor)
    union all
    select alumno_id, case de when yo then para else de end, false, (para = yo and leido_en is null)::integer, creado_en
    from privado.yo() yo, mensajes
    where de = yo or para = yo
  ) t (alumno_id, otro, activo, sin_leer, en)
  join alumnos a on a.id = t.alumno_id
  join autoescuelas e on e.id = a.autoescuela_id and privado.modulo(e.ajustes, 'chat')
  join perfiles p on p.id = t.otro
  group by a.id, p.id
  order by ultimo desc nulls last, nombre
$$;
comment on function mis_chats is 'May be null: ultimo';


-- 8. Heads ------------------------------------------------------------------------------------------------------------

create function resumen_admin()
returns table (
  autoescuela_id uuid, nombre text, profesores integer, profesores_activos_30d integer, alumnos_activos integer,
  alumnos_activos_30d integer, alumnos_aptos integer, alumnos_aprobados integer, practicas integer, horas numeric,
  km numeric, ultima_practica timestamptz
)
language sql stable security definer set search_path = public, pg_temp as $$
  with practicas as (
    select autoescuela_id, profesor_id, alumno_id, inicio, fin, metros, inicio > now() - interval '30 days' as reciente
    from sesiones
    where autoescuela_id = any ((select privado.dirijo())::uuid[]) and tipo = 'practica' and fin is not null
  )
  select e.id, e.nombre, p.*, a.*, s.*
  from autoescuelas e
  cross join lateral (
    select count(*)::integer,
      count(*) filter (where (e.id, id) in (
        select autoescuela_id, profesor_id from practicas where reciente))::integer
    from privado.profesores_en(e.id)
    where estado <> 'baja'
  ) p
  cross join lateral (
    select count(*) filter (where activo)::integer,
      count(*) filter (where activo and (e.id, id) in (
        select autoescuela_id, alumno_id from practicas where reciente))::integer,
      count(*) filter (where activo and apto_examen)::integer,
      count(*) filter (where estado = 'aprobado' or resultado_final = 'apto')::integer
    from (select *, privado.en_formacion(alumnos) as activo from alumnos where autoescuela_id = e.id) a
  ) a
  cross join lateral (
    select count(*)::integer, coalesce(round(sum(extract(epoch from fin - inicio)) / 3600, 2), 0),
      coalesce(round(sum(metros)::numeric / 1000, 2), 0), max(inicio)
    from practicas
    where autoescuela_id = e.id
  ) s
  where e.id = any ((select privado.dirijo())::uuid[])
  order by e.nombre
$$;
comment on function resumen_admin is 'May be null: ultima_practica';

-- The last class counts wherever it was given: somebody with a new password, or moved here, is not new to the app.
create function profesores_admin()
returns table (
  profesor_id uuid, autoescuela_id uuid, nombre text, rol rol, estado estado_perfil,
  clave_sin_cambiar boolean, ultima_practica timestamptz, alumnos integer, nickname text, email_contacto text
)
language sql stable security definer set search_path = public, pg_temp as $$
  select p.id, e.id, p.nombre, p.rol, p.estado, p.debe_cambiar_clave and u.ultima is null, u.ultima,
    (
      select count(*)::integer from alumnos a
      where a.profesor_id = p.id and a.autoescuela_id = e.id and privado.en_formacion(a)
    ),
    p.nickname, p.email_contacto
  from autoescuelas e cross join privado.profesores_en(e.id) p
  cross join lateral (
    select max(inicio) as ultima from sesiones where profesor_id = p.id and tipo = 'practica' and fin is not null
  ) u
  where e.id = any ((select privado.dirijo())::uuid[])
  order by p.estado = 'baja', p.nombre
$$;
comment on function profesores_admin is 'May be null: ultima_practica, nickname, email_contacto';

/* What a teacher who goes leaves in the agenda, for the question before it: classes of his (`suyas`), those of them that
   stay though his students go along (`de_otros`), and the hours that these have with colleagues (`con_otros`), which are
   then free. */
create function clases_que_deja(p_profesor uuid) returns table (suyas integer, de_otros integer, con_otros integer)
language sql stable security definer set search_path = public, pg_temp as $$
  select count(*) filter (where suya)::integer, count(*) filter (where suya and not va)::integer,
    count(*) filter (where va and not suya)::integer
  from perfiles p
  join privado.por_dar f on f.autoescuela_id = p.autoescuela_id
  join alumnos a on a.id = f.alumno_id
  cross join lateral (
    select f.profesor_id = p.id, a.profesor_id is not distinct from p.id and a.autoescuela_id = p.autoescuela_id
  ) c (suya, va)
  where p.id = p_profesor
    and (p.id = privado.yo() or p.autoescuela_id = any (privado.dirijo()) or privado.staff())
$$;

-- A class that lasted but covered no distance has lost its track; on the closed track that is normal.
create function agenda_profesor(p_profesor uuid, p_desde date, p_hasta date)
returns table (
  sesion_id uuid, inicio timestamptz, fin timestamptz, minutos integer, alumno text, km double precision,
  sin_traza boolean, autoescuela text
)
language sql stable security definer set search_path = public, pg_temp as $$
  select s.id, s.inicio, s.fin, round(extract(epoch from s.fin - s.inicio) / 60)::integer, privado.nombre_completo(a),
    coalesce(s.metros, 0) / 1000,
    s.fin - s.inicio >= interval '2 minutes' and coalesce(s.metros, 0) < 100 and s.prueba is distinct from 'destreza',
    e.nombre
  from sesiones s
  join alumnos a on a.id = s.alumno_id
  join autoescuelas e on e.id = s.autoescuela_id
  where s.profesor_id = p_profesor and s.tipo = 'practica' and s.fin is not null
    and s.inicio >= privado.medianoche(p_desde) and s.inicio < privado.medianoche(p_hasta + 1)
    and (e.id = any ((select privado.dirijo())::uuid[]) or (select privado.staff()))
  order by s.inicio
$$;

create function cuenta_oficina(p_autoescuela uuid)
returns table (nickname text, estado estado_perfil, ultima_entrada timestamptz)
language sql stable security definer set search_path = public, pg_temp as $$
  select p.nickname, p.estado, u.last_sign_in_at
  from admin_autoescuelas d
  join perfiles p on p.id = d.admin_id and p.rol = 'gestion'
  left join auth.users u on u.id = p.id
  where d.autoescuela_id = p_autoescuela and (p_autoescuela = any (privado.dirijo()) or privado.staff())
$$;
comment on function cuenta_oficina is 'May be null: nickname, ultima_entrada';


-- 9. Staff of the platform --------------------------------------------------------------------------------------------

/* Every other setting of the school stays. `p_modulos` holds the switches that change. Older apps send all of them, with
   the planner's settings: what they send takes the place of both. */
create function guardar_ajustes_modulos(p_ae uuid, p_modulos jsonb, p_borrador jsonb default null) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(privado.staff());
  update autoescuelas
  set ajustes = coalesce(ajustes, '{}') || case
    when p_borrador is null then jsonb_build_object('modulos', coalesce(ajustes -> 'modulos', '{}') || p_modulos)
    else jsonb_build_object('modulos', p_modulos, 'borrador', p_borrador)
  end
  where id = p_ae;
end $$;

-- Older versions of the app must update before they go on. Null forces nobody.
create function fijar_version_minima(p_plataforma text, p_minima bigint) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(privado.staff());
  if p_plataforma = 'android' and p_minima > 2100000000 then -- the highest number that a build can have there
    raise exception 'Ningún Android puede llegar a esa versión: nadie podría entrar.';
  end if;
  update privado.versiones set minima = p_minima
  where plataforma = p_plataforma and (p_minima is null or p_minima <= ultima);
  if not found then -- it would lock everybody out
    raise exception 'No se puede obligar a una versión que aún no está publicada.';
  end if;
end $$;

/* A message to the staff. Nobody knows whose it is, so its id, which only the phone that wrote it has, is what lets it be
   corrected. */
create function enviar_feedback(p_id uuid, p_concepto text, p_mensaje text) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(privado.yo() is not null);
  if length(p_mensaje) > 20000 then
    raise exception 'El mensaje es demasiado largo.';
  end if;
  insert into feedback (id, concepto, mensaje) values (p_id, p_concepto, p_mensaje)
  on conflict (id) do update set concepto = excluded.concepto, mensaje = excluded.mensaje;
end $$;

create function marcar_feedback(p_id uuid, p_realizado boolean) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(privado.staff());
  update feedback set realizado = p_realizado where id = p_id;
end $$;


-- 10. Sales -----------------------------------------------------------------------------------------------------------

-- A call to a prospect, and when to call again (null = not). `p_id` is the phone's own id for it: asked again, the call is
-- corrected, and the prospect stands as the latest call left it. Answers whether that took back the meeting that the call
-- had ended with.
create function crm_apuntar(
  p_ae uuid, p_tipo text, p_resultado text, p_nota text, p_proxima timestamptz, p_persona text, p_id uuid default null
) returns boolean
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  hecha timestamptz;
begin
  perform privado.exigir(privado.staff());
  insert into crm_acciones as a (id, autoescuela_id, tipo, resultado, nota, persona, hecho_por)
  values (coalesce(p_id, gen_random_uuid()), p_ae, p_tipo, nullif(p_resultado, ''), nullif(p_nota, ''),
    nullif(p_persona, ''), privado.yo())
  on conflict (id) do update
    set resultado = excluded.resultado, nota = excluded.nota, persona = excluded.persona
    where a.autoescuela_id = p_ae and a.hecho_por = privado.yo()
  returning hecho_en into hecha;
  perform privado.exigir(hecha is not null);
  update crm_autoescuelas set estado = coalesce(nullif(p_resultado, ''), estado), proxima = p_proxima
  where id = p_ae and not exists (
    select from crm_acciones where autoescuela_id = p_ae and hecho_en > hecha and resultado is not null);
  update crm_reuniones set estado = 'anulada' where id = p_id and p_resultado <> 'reunion';
  return found;
end $$;

-- `p_id`: the id of the call that ended with it.
create function crm_reunion_crear(
  p_ae uuid, p_empieza timestamptz, p_minutos integer, p_modo text, p_invitados jsonb, p_persona text, p_nota text,
  p_id uuid default null
) returns crm_reuniones
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  reunion crm_reuniones;
begin
  perform privado.exigir(privado.staff());
  insert into crm_reuniones as r (id, autoescuela_id, empieza, minutos, modo, invitados, persona, nota, creada_por)
  values (coalesce(p_id, gen_random_uuid()), p_ae, p_empieza, p_minutos, p_modo, coalesce(p_invitados, '[]'),
    nullif(p_persona, ''), nullif(p_nota, ''), privado.yo())
  on conflict (id) do update
    set empieza = excluded.empieza, minutos = excluded.minutos, modo = excluded.modo, invitados = excluded.invitados,
      persona = excluded.persona, nota = excluded.nota, estado = 'pendiente'
    where r.autoescuela_id = p_ae and r.creada_por = privado.yo()
  returning * into reunion;
  perform privado.exigir(reunion.id is not null);
  return reunion;
end $$;

-- "hecha" or "no_show". The sales figures count entries of the history, so a no-show gets one, and only one: two people
-- may answer for the same meeting, and one of them twice.
create function crm_reunion_cerrar(p_id uuid, p_estado text) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  prospecto uuid;
begin
  perform privado.exigir(privado.staff());
  update crm_reuniones set estado = p_estado where id = p_id and estado = 'pendiente'
  returning autoescuela_id into prospecto;
  if prospecto is null then
    if not exists (select from crm_reuniones where id = p_id and estado = p_estado) then
      raise exception 'Ya se había apuntado cómo fue esa reunión.';
    end if;
  elsif p_estado = 'no_show' then
    update crm_autoescuelas set estado = 'no_show' where id = prospecto;
    insert into crm_acciones (autoescuela_id, tipo, resultado, hecho_por)
    values (prospecto, 'estado', 'no_show', privado.yo());
  end if;
end $$;

-- The linked calendar account, never its tokens.
create function crm_google_estado() returns table (email text)
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  perform privado.exigir(privado.staff());
  return query select g.email from privado.google g where g.email is not null;
end $$;


-- 11. Who may call ----------------------------------------------------------------------------------------------------

-- PostgreSQL gives every new procedure to everybody.
revoke execute on all functions in schema public from public, anon;
grant execute on all functions in schema public to authenticated;
grant execute on function version_app to anon;
