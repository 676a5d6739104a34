import { createHash, randomBytes, randomInt, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

const derive = promisify<string, Buffer, number, Buffer>(scrypt)
const KEY_BYTES = 32

export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${scryptSync(password, salt, KEY_BYTES).toString('hex')}`
}

export async function isPassword(password: string, hash: string | null): Promise<boolean> {
  const [salt, key] = (hash ?? '').split(':')
  if (!salt || !key) return false
  const derived = await derive(password, Buffer.from(salt, 'hex'), KEY_BYTES)
  return timingSafeEqual(derived, Buffer.from(key, 'hex'))
}

export const newToken = (): string => randomBytes(32).toString('base64url')
export const newCode = (): string => String(randomInt(1_000_000)).padStart(6, '0')
export const digest = (secret: string): string => createHash('sha256').update(secret).digest('hex')
