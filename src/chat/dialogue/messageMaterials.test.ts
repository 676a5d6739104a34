import { expect, it } from 'vitest'
import { materialName, parseMessageMaterials, type SentMaterials } from './messageMaterials'

it.each<[string, unknown, string[]]>([
  ['names', { materials: [{ kind: 'item', name: ` ${'x'.repeat(300)}` }] }, ['x'.repeat(200)]],
  ['places', { materials: [{ kind: 'image', nameKey: 'creatorFlow.trayImageName', n: 3 }] }, ['Image 3']],
  [
    'nothing that makes no sense',
    { materials: [null, { kind: 'song', name: 'La' }, { kind: 'item', nameKey: 'creator.save' }] },
    [],
  ],
  ['the pictures of earlier releases', { images: ['a', '', 'b'] }, ['Material 1', 'Material 2']],
  ['no materials', {}, []],
])('reads %s of a stored message', (_, message, names) => {
  expect(parseMessageMaterials(message as SentMaterials).map(materialName)).toEqual(names)
})
