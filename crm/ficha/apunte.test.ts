import { expect, test } from 'vitest';
import { leerInvitados } from './apunte';

test.each([
  ['', []],
  [' eva@example.com ', ['eva@example.com']],
  ['Eva Gil <eva@example.com>; luis@example.com,', ['eva@example.com', 'luis@example.com']],
  ['eva@example', null],
  ['eva example.com', null],
])('invites to a meeting: "%s"', (escrito, invitados) => expect(leerInvitados(escrito)).toEqual(invitados));
