import { GREY_HAIR, type Figure } from '../media/artwork/characters'
import type { Medium } from '../media/records'
import { say, type Words } from '../templates/words'

interface OfficialCharacter {
  id: number
  file: string
  name: Words
  description: Words
  figure: Figure
  /** Its licence has ended. */
  isWithdrawn?: true
}

const person = { kind: 'person', apron: '#fff6e6', hair: '#2b1d1a', hat: 'none', holds: 'bowl' } as const

/** The characters that the service offers to everyone. */
export const OFFICIAL_CHARACTERS: readonly OfficialCharacter[] = [
  {
    id: 1,
    file: 'chef-ming',
    name: say('明師傅', '明师傅', 'Chef Ming', 'الشيف مينغ'),
    description: say('麵檔老師傅', '面馆老师傅', 'The old master of noodles', 'معلّم النودلز العريق'),
    figure: { ...person, ground: '#ffd9a8', clothes: '#e8483b', hair: GREY_HAIR, hat: 'chef' },
  },
  {
    id: 2,
    file: 'ah-yan',
    name: say('茵茵', '茵茵', 'Yan', 'يان'),
    description: say('茶飲店店員', '茶饮店店员', 'Knows every tea by heart', 'تعرف كل أنواع الشاي'),
    figure: { ...person, ground: '#c9efe5', clothes: '#2a9d8a', hair: '#4a2a1c', holds: 'cup' },
  },
  {
    id: 3,
    file: 'lucky-cat',
    name: say('招財貓', '招财猫', 'Lucky', 'لاكي'),
    description: say('帶來好運的店貓', '带来好运的店猫', 'The cat that brings luck', 'القطة التي تجلب الحظ'),
    figure: { ...person, kind: 'cat', ground: '#ffd3d0', clothes: '#d8352f', holds: 'sign' },
  },
  {
    id: 4,
    file: 'bamboo',
    name: say('竹仔', '竹仔', 'Bamboo', 'بامبو'),
    description: say('貪吃的大熊貓', '贪吃的大熊猫', 'Always ready for a second bowl', 'لا يكتفي بوعاء واحد'),
    figure: { ...person, kind: 'panda', ground: '#d9ead0', clothes: '#4c8a5a' },
  },
  {
    id: 5,
    file: 'teddy',
    name: say('阿熊', '阿熊', 'Teddy', 'تيدي'),
    description: say('外賣速遞員', '外卖配送员', 'Delivers while it is hot', 'يوصل الطلب ساخنًا'),
    figure: { ...person, kind: 'bear', ground: '#dbe6ff', clothes: '#2b49e6', hat: 'cap', holds: 'cup' },
  },
  {
    id: 6,
    file: 'kit',
    name: say('傑仔', '杰仔', 'Kit', 'كيت'),
    description: say('親切的店長', '亲切的店长', 'Greets everyone by name', 'يرحّب بكل زبون باسمه'),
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
    name: say('可可', '可可', 'Coco', 'كوكو'),
    description: say('甜品店貓店長', '甜品店猫店长', 'Runs the dessert counter', 'تدير ركن الحلويات'),
    figure: { ...person, kind: 'cat', ground: '#f1e3d3', clothes: '#8a5a3c', holds: 'cup' },
    isWithdrawn: true,
  },
]

export const fileOf = (file: string) => `official-characters/${file}.png`
/** What a generation works from. */
export const referenceOf = (file: string) => `official-characters/${file}-reference.png`

export const officialCharacterMedia: Record<string, Medium> = Object.fromEntries(
  OFFICIAL_CHARACTERS.flatMap(({ file, figure }) =>
    [fileOf(file), referenceOf(file)].map((name) => [name, { kind: 'character', figure }]),
  ),
)
