import { createHmac } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import type { House } from '../base/house';

/** Marks of the accounts that signed in on a device. They open nothing; they only tell it from a stranger's. */
const COOKIE = 'zemb_known';
const MOST_ACCOUNTS = 8;

const markFor = ({ secret }: House, userId: string) =>
  createHmac('sha256', secret).update(`known device ${userId}`).digest('base64url').slice(0, 22);

const marksOf = (request: FastifyRequest) => (request.cookies[COOKIE] ?? '').split('.').filter(Boolean);

export const isKnownDevice = (house: House, request: FastifyRequest, userId: string) =>
  marksOf(request).includes(markFor(house, userId));

export function knownDeviceCookie(house: House, request: FastifyRequest, userId: string): string {
  const marks = new Set([markFor(house, userId), ...marksOf(request)]);
  const value = [...marks].slice(0, MOST_ACCOUNTS).join('.');
  return `${COOKIE}=${value}; Path=/api/auth; Max-Age=${60 * 60 * 24 * 400}; HttpOnly; SameSite=Lax`;
}
