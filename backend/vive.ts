/** Whether a process still runs, by the number that it left somewhere. */
export function vive(proceso: number): boolean {
  try {
    return process.kill(proceso, 0);
  } catch {
    return false;
  }
}
