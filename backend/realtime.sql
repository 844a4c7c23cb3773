-- Tells of every new message once its transaction is through. A hosted project does this through its publication.

create schema realtime;

create function realtime.anunciar() returns trigger language plpgsql as $$
begin
  perform pg_notify('mensajes', new.id::text);
  return null;
end $$;

create trigger anunciar after insert on public.mensajes for each row execute function realtime.anunciar();
