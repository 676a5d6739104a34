import type { Hono } from 'hono'
import type {
  Character,
  CharacterCheck,
  CharacterLibrary,
  CharacterRef,
  NewCharacter,
} from '@/core/api/characters'
import { done, MEDIA, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { address, listOf, oneOf, record, text, whole } from '../core/checks'
import { mine, own } from '../core/owner'
import { nextId } from '../core/world'
import type { Figure } from '../media/artwork/characters'
import type { Medium } from '../media/records'
import type { FavoriteCharacter } from './records'

const person = { kind: 'person', apron: '#fff6e6', hair: '#2b1d1a', hat: 'none', holds: 'bowl' } as const

interface OfficialCharacter {
  id: number
  file: string
  name: string
  description: string
  figure: Figure
  /** Its licence has ended. */
  isWithdrawn?: true
}

/** The characters that the service offers to everyone. */
const OFFICIAL: readonly OfficialCharacter[] = [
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
  {
    id: 7,
    file: 'coco',
    name: '可可 Coco',
    description: '甜品店貓店長',
    figure: { ...person, kind: 'cat', ground: '#f1e3d3', clothes: '#8a5a3c', holds: 'cup' },
    isWithdrawn: true,
  },
]

const fileOf = (file: string) => `official-characters/${file}.png`
/** What a generation works from. */
const referenceOf = (file: string) => `official-characters/${file}-reference.png`

export const officialCharacterMedia: Record<string, Medium> = Object.fromEntries(
  OFFICIAL.flatMap(({ file, figure }) =>
    [fileOf(file), referenceOf(file)].map((name) => [name, { kind: 'character', figure }]),
  ),
)

const keyOf = ({ source, id }: CharacterRef) => `${source}:${id}`

const ref = record({ source: oneOf('official', 'personal'), id: whole(1) })
const refsAndUrls = record({ refs: listOf(ref), urls: listOf(address) })
const ownCharacter = record({ url: address }, { name: text({ min: 1, max: 24 }), prompt: text({ max: 500 }) })

function libraryOf(c: Call): CharacterLibrary {
  const { characters, defaultCharacters } = c.get('world').state
  const [chosen] = mine(c, defaultCharacters)
  const defaultKey = chosen ? keyOf(chosen) : 'official:1'
  const asListed = (source: Character['source'], character: Omit<FavoriteCharacter, 'accountId'>) => ({
    source,
    id: character.id,
    name: character.name,
    url: character.url,
    description: character.description,
    available: true,
    isDefault: keyOf({ source, id: character.id }) === defaultKey,
  })
  const official = OFFICIAL.map((character) => ({
    ...asListed('official', { ...character, url: MEDIA + fileOf(character.file) }),
    referenceUrl: MEDIA + referenceOf(character.file),
    available: !character.isWithdrawn,
  }))
  const personal = mine(c, characters).map((one) => asListed('personal', one))
  return {
    official,
    personal,
    default: [...official, ...personal].find(({ isDefault }) => isDefault) ?? null,
    defaultSource: chosen ? 'merchant' : 'platform',
  }
}

export function characterRoutes(api: Hono<ServiceEnv>): void {
  const usable = (c: Call) => {
    const { official, personal } = libraryOf(c)
    return [...official, ...personal].filter(({ available }) => available)
  }

  api.get('/characters', (c) => done(c, libraryOf(c)))

  api.put('/characters/default', async (c) => {
    const wanted = (await readBody(c)).as<CharacterRef>(ref)
    if (!usable(c).some((character) => keyOf(character) === keyOf(wanted))) refuse(404, 'notFound')
    const { state } = c.get('world')
    const accountId = c.get('account').id
    const others = state.defaultCharacters.filter((choice) => choice.accountId !== accountId)
    state.defaultCharacters = [...others, { accountId, ...wanted }]
    return done(c)
  })

  api.post('/characters/check', async (c) => {
    const { refs, urls } = (await readBody(c)).as<{ refs: CharacterRef[]; urls: string[] }>(refsAndUrls)
    const keys = usable(c).map(keyOf)
    const pictures = usable(c).flatMap(({ url, referenceUrl }) => [url, referenceUrl])
    const unavailable: CharacterCheck = {
      unavailableRefs: refs.filter((one) => !keys.includes(keyOf(one))),
      unavailableUrls: urls.filter((url) => !pictures.includes(url)),
    }
    return done(c, unavailable)
  })

  api.post('/favorite-characters', async (c) => {
    const { url, name = '', prompt = '' } = (await readBody(c)).as<NewCharacter>(ownCharacter)
    const world = c.get('world')
    const id = nextId(world)
    const character = { id, accountId: c.get('account').id, url, name: name.trim(), description: prompt }
    world.state.characters.unshift(character)
    return done(
      c,
      usable(c).find((one) => one.source === 'personal' && one.id === id),
    )
  })

  api.delete('/favorite-characters/:id', (c) => {
    const { state } = c.get('world')
    const character = own(c, state.characters, c.req.param('id'))
    state.characters = state.characters.filter((other) => other !== character)
    // Without its own default the account has the platform's again.
    state.defaultCharacters = state.defaultCharacters.filter(
      ({ accountId, source, id }) =>
        accountId !== character.accountId || source !== 'personal' || id !== character.id,
    )
    return done(c)
  })
}
