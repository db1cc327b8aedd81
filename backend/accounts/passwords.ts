import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { TaskQueue } from '#util';

export const MIN_PASSWORD_LENGTH = 8;
export const MAX_PASSWORD_LENGTH = 1024;

/** Stored with each hash, so that it can be raised without locking anyone out. */
const COST = 2 ** 15;

/**
 * Passwords take three of Node's four threads at most. Every request of somebody who is signed in
 * needs one too, to verify the token.
 */
const QUEUES = [new TaskQueue(), new TaskQueue(), new TaskQueue()] as const;
let turn = 0;

function derive(password: string, salt: string, cost: number): Promise<Buffer> {
  const options = { cost, blockSize: 8, parallelization: 3, maxmem: cost * 2048 };
  const work = () =>
    new Promise<Buffer>((resolve, reject) => {
      scrypt(password.normalize('NFKC'), salt, 32, options, (error, key) =>
        error ? reject(error) : resolve(key),
      );
    });
  turn = (turn + 1) % QUEUES.length;
  return (QUEUES[turn] ?? QUEUES[0]).run(work);
}

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16).toString('base64url');
  const key = await derive(password, salt, COST);
  return ['scrypt', COST, salt, key.toString('base64url')].join('$');
}

export async function isPassword(password: string, hash: string): Promise<boolean> {
  const [, cost, salt = '', key = ''] = hash.split('$');
  return timingSafeEqual(await derive(password, salt, Number(cost)), Buffer.from(key, 'base64url'));
}
