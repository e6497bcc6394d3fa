import { createHash, randomBytes, scrypt, timingSafeEqual } from "node:crypto";

/** Keeps passwords and tokens so that a stolen file gives none of them away. */
export interface Secrets {
  hash(password: string, salt: string): Promise<string>;
}

const COST = { N: 16384, r: 8, p: 5, maxmem: 64 * 1024 * 1024 };

export const scryptSecrets: Secrets = {
  hash: (password, salt) =>
    new Promise((resolve, reject) =>
      scrypt(password, Buffer.from(salt, "hex"), 32, COST, (error, key) =>
        error ? reject(error) : resolve(key.toString("hex")),
      ),
    ),
};

export const makeSalt = (): string => randomBytes(16).toString("hex");
export const makeToken = (): string => randomBytes(24).toString("base64url");
export const digest = (token: string): string => createHash("sha256").update(token).digest("hex");

export function sameHash(a: string, b: string): boolean {
  const [left, right] = [Buffer.from(a), Buffer.from(b)];
  return left.length === right.length && timingSafeEqual(left, right);
}
