/** An address that no screen has: the root leads everybody home from here. */
export default function Perdido() {
  return null;
}
