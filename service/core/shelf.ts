import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { filesIn } from './files'
import type { State } from './state'
import type { Shelf } from './world'

/** Keeps a world's state in one file, which is always whole: it is written beside it and then moved there. */
export function createShelf(folder: string): Shelf {
  const file = join(folder, 'state.json')
  let written = ''

  return {
    files: filesIn(join(folder, 'media')),
    load() {
      try {
        return JSON.parse(readFileSync(file, 'utf8')) as State
      } catch {
        return null
      }
    },
    save(state) {
      const text = JSON.stringify(state)
      if (text === written) return
      mkdirSync(folder, { recursive: true })
      const draft = `${file}.${process.pid}`
      writeFileSync(draft, text)
      renameSync(draft, file)
      written = text
    },
  }
}
