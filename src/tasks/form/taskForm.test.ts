import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { shallowRef } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { pickerTime } from '@/core/format/pickerTime'
import { taskTiming, type ChosenTimes, type TimingBody } from './timing'
import { useTaskForm } from './useTaskForm'

describe('when a task plays', () => {
  // Where the clocks skip the hour from 2:00 on 14 March 2027.
  beforeEach(() => {
    vi.stubEnv('TZ', 'America/New_York')
  })
  afterEach(() => vi.unstubAllEnvs())

  const timing = (times: Partial<ChosenTimes>, now: string) =>
    taskTiming(
      { startMode: 'now', endMode: 'continuous', startAt: '', endAt: '', ...times },
      new Date(`2027-03-13T${now}`).getTime(),
    )
  const from = (startAt: string, endAt?: string): Partial<ChosenTimes> => ({
    startMode: 'scheduled',
    startAt,
    ...(endAt === undefined ? {} : until(endAt)),
  })
  const until = (endAt: string): Partial<ChosenTimes> => ({ endMode: 'specified', endAt })

  it.each<[string, Partial<ChosenTimes>, TimingBody]>([
    ['now, until stopped', {}, { startNow: true, openEnded: true }],
    [
      'now, for the whole minutes that are left',
      until('2027-03-13T10:05'),
      { startNow: true, openEnded: false, durationMinutes: 4 },
    ],
    [
      'from a set time, for the minutes that pass whatever the clocks do',
      from('2027-03-14T01:30', '2027-03-14T03:30'),
      { startNow: false, startTime: '2027-03-14 01:30:00', openEnded: false, durationMinutes: 60 },
    ],
    [
      'from a year ahead at most',
      from('2028-03-12T11:00'),
      { startNow: false, startTime: '2028-03-12 11:00:00', openEnded: true },
    ],
  ])('may be %s', (_, times, body) => expect(timing(times, '10:00:30')).toEqual({ body }))

  it.each<[string, Partial<ChosenTimes>, string]>([
    ['a day that no month has', from('2027-04-31T10:00'), 'nt.errStart'],
    ['an hour that the clocks skip', from('2027-03-14T02:30'), 'nt.errSkipped'],
    ['an end in that hour', until('2027-03-14T02:30'), 'nt.errSkipped'],
    ['a start that has passed', from('2027-03-13T10:00'), 'nt.errStart'],
    ['a start more than a year ahead', from('2028-03-12T11:01'), 'nt.errStart'],
    ['no start', from(''), 'nt.errStart'],
    ['no end', until(''), 'nt.errEndOrder'],
    ['an end at the start', from('2027-03-14T12:00', '2027-03-14T12:00'), 'nt.errEndOrder'],
    ['an end within the minute', until('2027-03-13T10:01'), 'nt.errEndRange'],
    ['an end after more than a year', until('2028-03-12T11:02'), 'nt.errEndRange'],
  ])('cannot be %s', (_, times, problem) => expect(timing(times, '10:00:30')).toMatchObject({ problem }))

  it('is offered from the next whole minute, in the local form of a picker', () => {
    expect(pickerTime(new Date('2027-03-14T01:59:01').getTime())).toBe('2027-03-14T03:00')
  })
})

describe('what a task plays', () => {
  const work = (id: number, ...types: string[]): Ad => ({
    id,
    name: `Work ${id}`,
    assets: types.map((type, index) => ({ id: index, adId: id, type, url: `${id}-${index}` })),
  })
  const picture = work(1, 'image')
  const film = work(2, 'video')
  const both = work(3, 'video', 'image')
  function formOf(works: Ad[], set: { name?: string; seconds?: number; plays?: number } = {}) {
    const form = useTaskForm(shallowRef(works), set.name ?? 'Tea')
    form.ensureDefaults()
    for (const { id } of works) {
      form.seconds[id] = set.seconds ?? 10
      form.plays[id] = set.plays ?? 1
    }
    return form
  }

  it.each<[string, ReturnType<typeof formOf>, string | undefined]>([
    ['a name of blanks', formOf([picture], { name: '  ' }), 'name'],
    ['nothing to play', formOf([]), 'media'],
    ['thirteen works', formOf(Array.from({ length: 13 }, (_, id) => work(id + 1, 'image'))), 'media'],
    ['a picture for half a second', formOf([film, both], { seconds: 2.5 }), 'sec-3'],
    ['a picture for too long', formOf([picture], { seconds: 601 }), 'sec-1'],
    ['an emptied number', formOf([picture, both], { plays: NaN }), 'plays-3'],
    ['a film that never plays', formOf([film], { plays: 0 }), 'plays-2'],
    ['seconds for a film, which have no meaning', formOf([film], { seconds: 0 }), undefined],
    ['the limits themselves', formOf([both], { seconds: 600, plays: 20 }), undefined],
  ])('%s: %#', (_, form, field) => expect(form.problem()?.field).toBe(field))

  it('needs no name when the task has one', () => {
    expect(formOf([picture], { name: '' }).problem(false)).toBeNull()
  })

  it('keeps what was set for works that stay, and nothing of those that went', () => {
    const works = shallowRef([picture, film])
    const form = useTaskForm(works, 'Tea')
    form.seconds = { 1: 25, 2: 30 }
    works.value = [both, picture]
    form.ensureDefaults()
    expect(form.seconds).toEqual({ 1: 25, 3: 10 })
    expect(form.taskItems()).toEqual([
      { adId: 3, imageSeconds: 10, videoPlays: 1 },
      { adId: 1, imageSeconds: 25, videoPlays: 1 },
    ])
  })
})
