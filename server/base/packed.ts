import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';

/** What goes out in one packet gets there no sooner. */
const LEAST = 1400;

const pack = promisify(gzip);

/** On a phone's slow line a page of posts takes seconds, of which it has eight. Packed it is a fifth or less. */
export async function packed({ headers }: FastifyRequest, reply: FastifyReply, answer: unknown) {
  const takesPacked = /\bgzip\b/.test(String(headers['accept-encoding']));
  if (!takesPacked || typeof answer !== 'string' || answer.length < LEAST) return answer;
  reply.headers({ 'content-encoding': 'gzip', vary: 'accept-encoding' });
  return pack(answer);
}
