import { seedState, SEED_VERSION } from '../seed/seed'
import { filesInMemory } from './files'
import type { State } from './state'
import { DEFAULT_FEATURES, MAIN_WORLD, type Shelf, type World, type Worlds } from './world'

export function createWorlds(shelf?: Shelf, log: World['log'] = () => {}): Worlds {
  const worlds = new Map<string, World>()
  let saving: NodeJS.Timeout | undefined

  function open(id: string, state: State): World {
    const world: World = {
      id,
      state,
      features: { ...DEFAULT_FEATURES },
      switches: [],
      codes: [],
      files: (id === MAIN_WORLD && shelf?.files) || filesInMemory(),
      log,
    }
    worlds.set(id, world)
    return world
  }

  return {
    get(id) {
      const kept = id === MAIN_WORLD && !worlds.has(id) ? shelf?.load() : null
      return worlds.get(id) ?? open(id, kept?.seedVersion === SEED_VERSION ? kept : seedState(Date.now()))
    },
    reset: (id) => open(id, seedState(Date.now())),
    keep(world) {
      if (world.id !== MAIN_WORLD || !shelf) return
      saving ??= setTimeout(() => {
        saving = undefined
        shelf.save(worlds.get(MAIN_WORLD)?.state ?? world.state)
      }, 150)
    },
  }
}
