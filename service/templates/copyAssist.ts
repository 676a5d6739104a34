import type { Hono } from 'hono'
import type { LocaleCode } from '@/core/messages/catalog'
import type { CopyAssistRequest, CopySuggestion } from '@/creation/template/copy/copyAssistRequest'
import { refuseWithoutConsent } from '../account/consents'
import { done, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { address, language, listOf, oneOf, record, trimmed } from '../core/checks'
import { mine } from '../core/owner'
import { say, type Words } from './words'

const copy = { headline: trimmed(300), sellingPoints: trimmed(300) }
const item = {
  name: trimmed(),
  specification: trimmed(),
  category: trimmed(),
  description: trimmed(),
  image: address,
}
const request = record(
  { language },
  {
    ...copy,
    market: oneOf('hk', 'cn', 'overseas', 'mena'),
    items: listOf(record({}, item), 20),
    images: listOf(record({ url: address }, { note: trimmed() }), 10),
    avoid: record({}, { headline: trimmed(), sellingPoints: trimmed() }),
  },
)

const ideas: readonly { headline: Words; sellingPoints: Words }[] = [
  {
    headline: say('{name}，今日就要', '{name}，今天就要', 'Today calls for {name}', 'اليوم يوم {name}'),
    sellingPoints: say(
      '熟客至愛。{store}，每日供應。',
      '熟客最爱。{store}，每日供应。',
      'A favourite with our regulars, waiting for you at {store}.',
      'المفضل لدى زبائننا، في انتظارك في {store}.',
    ),
  },
  {
    headline: say(
      '{name}，值得專程來',
      '{name}，值得专程来',
      '{name}: worth the trip',
      '{name} يستحق الزيارة',
    ),
    sellingPoints: say(
      '{store}，用心揀選，每日為你準備。',
      '{store}，用心挑选，每天为您准备。',
      'Chosen with care and ready every day at {store}.',
      'نختاره بعناية ونجهزه كل يوم في {store}.',
    ),
  },
  {
    headline: say('{name}，一試就愛上', '{name}，一试就爱上', 'Start with {name}', 'البداية مع {name}'),
    sellingPoints: say(
      '{store}：第一次來？先試這款。',
      '{store}：第一次来？先试这款。',
      'New to {store}? Try this one first.',
      'أول زيارة لك إلى {store}؟ ابدأ بهذا.',
    ),
  },
]
const others = say('還有：{names}。', '还有：{names}。', ' Also here: {names}.', ' ولدينا أيضًا: {names}.')
const separator = say('、', '、', ', ', '، ')

/** What an ad is about, in its own language as far as the merchant's products tell. */
function subjectsOf(c: Call, { language, items = [], images = [], headline }: CopyAssistRequest) {
  const { products, stores } = c.get('world').state
  const found = items.flatMap(({ name }) => {
    const product = mine(c, products).find((one) => one.name === name)
    const foreign = language.startsWith('zh') ? '' : product?.nameForeign
    return name ? [{ name: foreign || name, storeId: product?.storeId }] : []
  })
  const own = mine(c, stores)
  const store = own.find(({ id }) => id === found[0]?.storeId) ?? own[0]
  const [name = headline ?? images.find(({ note }) => note)?.note ?? store?.name ?? '', ...more] = found.map(
    (one) => one.name,
  )
  return { name, more, store: store?.name ?? '' }
}

function suggestionsFor(
  { name, more, store }: ReturnType<typeof subjectsOf>,
  locale: LocaleCode,
): CopySuggestion[] {
  const fill = (words: Words) => words[locale].replace('{name}', name).replace('{store}', store)
  const rest = more.length ? others[locale].replace('{names}', more.slice(0, 4).join(separator[locale])) : ''
  return ideas.map(({ headline, sellingPoints }) => ({
    headline: fill(headline),
    sellingPoints: fill(sellingPoints) + rest,
  }))
}

export function copyAssistRoutes(api: Hono<ServiceEnv>): void {
  api.post('/ai/copy-assist', async (c) => {
    const asked = (await readBody(c)).as<CopyAssistRequest>(request)
    refuseWithoutConsent(c)
    const suggestions = suggestionsFor(subjectsOf(c, asked), asked.language)
    const last = suggestions.findIndex(({ headline }) => headline === asked.avoid?.headline)
    return done(c, suggestions[(last + 1) % suggestions.length])
  })
}
