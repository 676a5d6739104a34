import { mkdirSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

/** Where the bytes of uploads are. Names are made by the service, never by a caller. */
export interface Files {
  read(name: string): Promise<Uint8Array | null>
  write(name: string, bytes: Uint8Array): Promise<void>
}

export function filesInMemory(): Files {
  const kept = new Map<string, Uint8Array>()
  return {
    read: async (name) => kept.get(name) ?? null,
    write: async (name, bytes) => void kept.set(name, bytes),
  }
}

export function filesIn(folder: string): Files {
  return {
    read: (name) => readFile(join(folder, name)).catch(() => null),
    async write(name, bytes) {
      mkdirSync(folder, { recursive: true })
      await writeFile(join(folder, name), bytes)
    },
  }
}
