import type { Hono } from 'hono'
import type { Character, CharacterCheck, CharacterLibrary, CharacterRef } from '@/core/api/characters'
import { done, MEDIA, refuse, type Call, type ServiceEnv } from '../core/answers'
import { type Fields, readBody } from '../core/body'
import { mine, own } from '../core/owner'
import { nextId } from '../core/world'
import type { Figure } from '../media/artwork/characters'
import type { Medium } from '../media/records'
import type { FavoriteCharacter } from './records'

const person = { kind: 'person', apron: '#fff6e6', hair: '#2b1d1a', hat: 'none', holds: 'bowl' } as const

/** The characters that the service offers to everyone. */
const OFFICIAL: readonly { id: number; file: string; name: string; description: string; figure: Figure }[] = [
  {
    id: 1,
    file: 'chef-ming',
    name: '明師傅 Chef Ming',
    description: '麵檔老師傅',
    figure: { ...person, ground: '#ffd9a8', clothes: '#e8483b', hat: 'chef' },
  },
  {
    id: 2,
    file: 'ah-yan',
    name: '茵茵 Yan',
    description: '茶飲店店員',
    figure: { ...person, ground: '#c9efe5', clothes: '#2a9d8a', hair: '#4a2a1c', holds: 'cup' },
  },
  {
    id: 3,
    file: 'lucky-cat',
    name: '招財貓 Lucky',
    description: '帶來好運的店貓',
    figure: {
      ...person,
      kind: 'cat',
      ground: '#ffd3d0',
      clothes: '#d8352f',
      apron: '#ffd166',
      holds: 'sign',
    },
  },
  {
    id: 4,
    file: 'bamboo',
    name: '竹仔 Bamboo',
    description: '貪吃的小熊貓',
    figure: { ...person, kind: 'panda', ground: '#d9ead0', clothes: '#4c8a5a', apron: '#ffffff' },
  },
  {
    id: 5,
    file: 'teddy',
    name: '阿熊 Teddy',
    description: '外賣速遞員',
    figure: {
      ...person,
      kind: 'bear',
      ground: '#dbe6ff',
      clothes: '#2b49e6',
      apron: '#ffe7b0',
      hat: 'cap',
      holds: 'cup',
    },
  },
  {
    id: 6,
    file: 'kit',
    name: '傑仔 Kit',
    description: '親切的店長',
    figure: {
      ...person,
      ground: '#e5dcfa',
      clothes: '#6a4fc0',
      apron: '#ffffff',
      hair: '#1d1a2b',
      hat: 'cap',
      holds: 'sign',
    },
  },
]

const fileOf = (file: string) => `official-characters/${file}.png`

export const officialCharacterMedia: Record<string, Medium> = Object.fromEntries(
  OFFICIAL.map(({ file, figure }) => [fileOf(file), { kind: 'character', figure }]),
)

const keyOf = ({ source, id }: CharacterRef) => `${source}:${id}`

const readRef = (body: Fields): CharacterRef => ({
  source: body.choice('source', ['official', 'personal']),
  id: body.integer('id'),
})

function libraryOf(c: Call): CharacterLibrary {
  const { characters, defaultCharacters } = c.get('world').state
  const [chosen] = mine(c, defaultCharacters)
  const defaultKey = chosen ? keyOf(chosen) : 'official:1'
  const asListed = (source: Character['source'], character: Omit<FavoriteCharacter, 'accountId'>) => ({
    source,
    id: character.id,
    name: character.name,
    url: character.url,
    referenceUrl: character.url,
    description: character.description,
    available: true,
    isDefault: keyOf({ source, id: character.id }) === defaultKey,
  })
  const official = OFFICIAL.map((character) =>
    asListed('official', { ...character, url: MEDIA + fileOf(character.file) }),
  )
  const personal = mine(c, characters).map((one) => asListed('personal', one))
  return {
    official,
    personal,
    default: [...official, ...personal].find(({ isDefault }) => isDefault) ?? null,
    defaultSource: chosen ? 'merchant' : 'platform',
  }
}

export function characterRoutes(api: Hono<ServiceEnv>): void {
  const known = (c: Call) => {
    const { official, personal } = libraryOf(c)
    return [...official, ...personal]
  }

  api.get('/characters', (c) => done(c, libraryOf(c)))

  api.put('/characters/default', async (c) => {
    const wanted = readRef(await readBody(c))
    if (!known(c).some((character) => keyOf(character) === keyOf(wanted))) refuse(404, 'notFound')
    const { state } = c.get('world')
    const accountId = c.get('account').id
    const others = state.defaultCharacters.filter((choice) => choice.accountId !== accountId)
    state.defaultCharacters = [...others, { accountId, ...wanted }]
    return done(c)
  })

  api.post('/characters/check', async (c) => {
    const body = await readBody(c)
    const characters = known(c)
    const refs = body.records('refs').map(readRef)
    const unavailable: CharacterCheck = {
      unavailableRefs: refs.filter((ref) => !characters.some((character) => keyOf(character) === keyOf(ref))),
      unavailableUrls: body
        .texts('urls')
        .filter((url) => !characters.some((character) => character.url === url)),
    }
    return done(c, unavailable)
  })

  api.post('/favorite-characters', async (c) => {
    const body = await readBody(c)
    const world = c.get('world')
    const character: FavoriteCharacter = {
      id: nextId(world),
      accountId: c.get('account').id,
      url: body.text('url', { min: 1, max: 2000 }),
      name: body.has('name') ? body.text('name', { max: 24 }).trim() : '',
      description: body.has('prompt') ? body.text('prompt', { max: 500 }) : '',
    }
    world.state.characters.unshift(character)
    return done(
      c,
      known(c).find(({ source, id }) => source === 'personal' && id === character.id),
    )
  })

  api.delete('/favorite-characters/:id', (c) => {
    const { state } = c.get('world')
    const character = own(c, state.characters, c.req.param('id'))
    state.characters = state.characters.filter((other) => other !== character)
    return done(c)
  })
}
