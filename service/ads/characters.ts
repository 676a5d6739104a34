import type { Hono } from 'hono'
import type {
  Character,
  CharacterCheck,
  CharacterLibrary,
  CharacterRef,
  NewCharacter,
} from '@/core/api/characters'
import { done, localeOf, MEDIA, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { address, listOf, oneOf, record, text, whole } from '../core/checks'
import { mine, own } from '../core/owner'
import { nextId } from '../core/world'
import { fileOf, OFFICIAL_CHARACTERS, referenceOf } from './officialCharacters'
import type { FavoriteCharacter } from './records'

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
  const locale = localeOf(c)
  const official = OFFICIAL_CHARACTERS.map(({ id, file, name, description, isWithdrawn }) => ({
    ...asListed('official', {
      id,
      name: name[locale],
      description: description[locale],
      url: MEDIA + fileOf(file),
    }),
    referenceUrl: MEDIA + referenceOf(file),
    available: !isWithdrawn,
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
