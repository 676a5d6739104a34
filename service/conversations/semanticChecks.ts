import { currency, listOf, oneOf, record, text, whole } from '../core/checks'

const scene = oneOf('', 'promotion', 'launch', 'holiday', 'menu', 'product', 'notice', 'custom')
const STEPS = ['scene', 'theme', 'holidayMode', 'content', 'price', 'timing', 'style', 'assets']

const currentBrief = record({
  version: oneOf(1),
  scene,
  theme: text(),
  content: text(),
  holidayMode: oneOf('', 'blessing', 'promotion'),
  priceMode: oneOf('', 'hidden', 'store', 'custom'),
  priceText: text(),
  timing: text(),
  style: text(),
  assetsChoice: oneOf('', 'provided', 'later', 'none'),
})

const currentQuestion = record(
  {
    step: oneOf(...STEPS),
    question: text({ min: 1, max: 500 }),
    choices: listOf(record({ value: text({ max: 200 }), label: text({ max: 200 }) }), 20),
  },
  { intent: oneOf('consult', 'clarify') },
)

const said = (max: number, ...roles: string[]) =>
  listOf(record({ role: oneOf(...roles), content: text({ min: 1, max }) }), 12)

export const semanticRequest = record(
  {
    message: text({ min: 1, max: 6000 }),
    currentBrief,
    step: oneOf('welcome', ...STEPS),
    history: said(8000, 'user'),
  },
  {
    contract: oneOf(4),
    currentQuestion,
    dialogueHistory: said(1000, 'user', 'assistant'),
    productIds: listOf(whole(1), 10),
    currency,
  },
)
