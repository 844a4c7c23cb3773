import { useEffect, useEffectEvent, useState } from 'react';
import { useNavigationContainerRef } from 'expo-router';
import { type PerfilUsuario } from '@/core/perfil';
import { enPestanas } from '@/tour/camino';
import { guiaDe, visto } from '@/tour/guia';
import { cerrarMuestras } from '@/tour/muestras';
import { pedirTutorial, type PeticionTutorial } from '@/ui/tutorial/peticion';
import { despues } from './despues';

const Tutorial = despues(({ Tutorial }) => Tutorial, null);

/** The guided tour for who asks for it. It comes with the later screens, and a request waits for it here. */
export function Visita({ yo }: { yo: PerfilUsuario }) {
  const navegacion = useNavigationContainerRef();
  const guia = guiaDe(yo);
  const [peticion, atender] = useState<PeticionTutorial | null>(null);

  const alPedir = useEffectEvent((nueva: PeticionTutorial) => {
    if (!guia) return;
    // Whoever was led elsewhere by a link, or is back in a class, has something else to do. There is a next start.
    if (nueva.primera && (visto(guia, yo.id) || !enPestanas(navegacion))) return;
    atender((actual) => actual ?? nueva);
  });
  useEffect(() => pedirTutorial.suscribir((nueva) => alPedir(nueva)), []);

  // Without a tour there are no samples to look at, whatever the browser's history or a reload brings back.
  useEffect(() => {
    if (peticion) return;
    const recoger = () => cerrarMuestras(navegacion);
    recoger();
    return navegacion.addListener('state', recoger);
  }, [peticion, navegacion]);

  return peticion && guia && <Tutorial guia={guia} yo={yo} peticion={peticion} onFin={() => atender(null)} />;
}
