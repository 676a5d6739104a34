import { expect, it } from 'vitest'
import { readTypedReply } from './typedReply'

const labels = ['Other topic', 'New launch', 'Holiday poster']
const three = labels.map((label) => ({ label }))

it.each([
  ...['你好', '您好啊！', '哈囉～', '早晨', '在嗎？', 'Hi!', 'ＨＥＬＬＯ', 'good  morning, '],
  ...['哈啰', '嗨呀', 'hey', '晚上好。'],
])('takes "%s" for a greeting, whatever is asked', (reply) => {
  expect(readTypedReply(reply, 'theme', three)).toEqual({ kind: 'greeting' })
  expect(readTypedReply(reply, '', [])).toEqual({ kind: 'greeting' })
})

it.each([
  ['new  LAUNCH.', 2],
  ['Holiday poster！', 3],
  ['第二个', 2],
  ['就揀第 3 款啦', 3],
  ['選擇第１個', 1],
  ['用第三種吧', 3],
  ['option 2', 2],
  ['Pick no. 3', 3],
  ['#1', 1],
  ['take the second one', 2],
  ['Third', 3],
  ['2nd one', 2],
  ['choose 1st', 1],
] as const)('understands "%s" as choice %i', (reply, place) => {
  expect(readTypedReply(reply, 'scene', three)).toEqual({ kind: 'choose', index: place - 1 })
})

it.each(['hi there', '2nd', '2', '第0个', 'option 0', 'a third of the price', 'Tea for two', '第二天', ' '])(
  'leaves "%s" as it is',
  (reply) => {
    expect(readTypedReply(reply, 'theme', three)).toBeNull()
    expect(readTypedReply(reply, '', three)).toBeNull()
  },
)

const one = three.slice(0, 1)
it.each([
  ['按你說的吧', 'theme'],
  ['就照你讲的办', 'theme'],
  ['按你的建議', 'theme'],
  ['就咁啦', 'theme'],
  ['都可以', 'theme'],
  ['Go with that', 'assets'],
  ['whatever you suggest', 'theme'],
] as const)('lets "%s" choose the only option there is', (reply, question) => {
  expect(readTypedReply(reply, question, one)).toEqual({ kind: 'choose', index: 0 })
  expect(readTypedReply(reply, question, three)).toEqual({ kind: 'reject', reason: 'pickOne' })
})

it('has no answer for a number without an option, and none but the options for the materials', () => {
  expect(readTypedReply('第4个', 'scene', three)).toEqual({ kind: 'reject', reason: 'noOption' })
  expect(readTypedReply('都行', 'theme', [])).toBeNull()
  expect(readTypedReply('my photos', 'assets', three)).toEqual({ kind: 'reject', reason: 'assetsUnclear' })
})

it('counts and names only what can be chosen, also by its other name', () => {
  const options = [
    { label: 'A', obstacle: 'No price' },
    { label: 'Brand introduction', aliases: ['Other topic'] },
  ]
  const second = { kind: 'choose', index: 1 }
  expect(readTypedReply('option 1', 'scene', options)).toEqual(second)
  expect(readTypedReply('other topic', 'scene', options)).toEqual(second)
  expect(readTypedReply('a', 'scene', options)).toBeNull()
})
