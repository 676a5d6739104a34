import { expect, it, vi } from 'vitest'
import { handOffPickedFile, takePickedFile } from './pickedFile'

it('hands a picked file over once, within a minute', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const file = new File(['x'], 'tea.png')
  const takenAfter = (seconds: number) => {
    handOffPickedFile(file)
    vi.setSystemTime(Date.now() + seconds * 1000)
    return [takePickedFile(), takePickedFile()]
  }
  expect([takenAfter(59), takenAfter(61)]).toEqual([
    [file, null],
    [null, null],
  ])
  vi.useRealTimers()
})
