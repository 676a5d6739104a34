import { plainDigits } from '@/core/text/digits'
import type { DialogueStep } from '@/creation/engine/dialogue/dialogueState'
import type { DialogueOption } from './dialogueOptions'

/** What the phone makes of a typed reply by itself. */
export type TypedReply =
  | { kind: 'greeting' }
  | { kind: 'choose'; index: number }
  | { kind: 'reject'; reason: 'noOption' | 'pickOne' | 'assetsUnclear' }

type Choice = Pick<DialogueOption, 'label' | 'aliases' | 'obstacle' | 'suggestion'>

const greeting =
  /^(你好|您好|嗨|哈[囉喽啰]|早晨|早安|早上好|午安|下午好|晚上好|在[吗嗎]|hello|hi|hey|good\s+(morning|afternoon|evening))[呀啊吖喔哦]?$/

export function isGreeting(reply: string): boolean {
  const words = reply
    .normalize('NFKC')
    .trim()
    .replace(/[\s!?。.,~、]+$/, '')
  return greeting.test(words.toLowerCase())
}

/** Replies are compared in this form: case, width, blanks and closing marks say nothing. */
export function plainReply(reply: string): string {
  return reply
    .normalize('NFKC')
    .trim()
    .replace(/\s+/g, ' ')
    .replace(/[\s。.!~]+$/, '')
    .toLowerCase()
}

const NUMERALS = '一二三四五六七八九十'
const ORDINALS = 'first second third fourth fifth sixth seventh eighth ninth tenth'.split(' ')

const verb = '(?:pick|choose|select|use|take) '
const chineseNumber = new RegExp(
  `^(?:就选|就選|就揀|选择|選擇|选|選|揀|要|用)?第 ?(\\d{1,2}|[${NUMERALS}]) ?[个個项項种種款][吧啦呀啊]?$`,
)
const englishNumber = new RegExp(`^(?:${verb})?(?:option|choice|number|no\\.?|#) ?(\\d{1,2})$`)
const ordinal = new RegExp(
  `^(${verb})?(?:the )?(?:(${ORDINALS.join('|')})|(10|[1-9])(?:st|nd|rd|th))( (?:one|option|choice))?$`,
)

/** Which choice a reply names by its place, from 1; 0 for none. */
function namedPlace(reply: string): number {
  const [, numeral] = reply.match(chineseNumber) ?? []
  if (numeral) return NUMERALS.includes(numeral) ? NUMERALS.indexOf(numeral) + 1 : Number(numeral)
  const [, number] = reply.match(englishNumber) ?? []
  if (number) return Number(number)
  const [, isPicked, word, digits, isNamed] = reply.match(ordinal) ?? []
  if (word) return ORDINALS.indexOf(word) + 1
  // "2nd" alone may be a date.
  return isPicked || isNamed ? Number(digits) : 0
}

/** "As you say": the assistant is to choose. */
const deference = [
  /^就?按你[说說]的[吧办辦来來]?$/,
  /^按你的建[议議]$/,
  /^就?照你[说說讲講]的[吧办辦来來]?$/,
  /^就[这這][样樣]吧?$/,
  /^就[咁噉][啦吧]?$/,
  /^都可以$|^都行$/,
  /^go with (that|it|this)$|^sounds good$|^whatever you (say|suggest)$/,
]

/** Null where the words say more than the phone understands. */
export function readTypedReply(
  reply: string,
  question: DialogueStep | 'reference' | '',
  options: readonly Choice[],
): TypedReply | null {
  const words = plainReply(reply)
  if (isGreeting(reply)) return { kind: 'greeting' }
  if (!words || !question || question === 'reference') return null

  const choices = options.filter(({ obstacle }) => !obstacle)
  const choose = (choice: Choice) => ({ kind: 'choose', index: options.indexOf(choice) }) as const
  const isMeant = (name: string) => plainReply(name) === words
  const named =
    choices.find(({ label }) => isMeant(label)) ?? choices.find(({ aliases }) => aliases?.some(isMeant))
  if (named) return choose(named)

  // The assistant has numbered its ideas, and said that the number will do.
  const idea = choices.filter(({ suggestion }) => suggestion)[Number(plainDigits(words)) - 1]
  if (idea) return choose(idea)

  const place = namedPlace(words)
  const placed = choices[place - 1]
  if (placed) return choose(placed)
  if (place > 0) return { kind: 'reject', reason: 'noOption' }

  const [only, another] = choices
  if (only && deference.some((form) => form.test(words)))
    return another ? { kind: 'reject', reason: 'pickOne' } : choose(only)
  return question === 'assets' ? { kind: 'reject', reason: 'assetsUnclear' } : null
}
