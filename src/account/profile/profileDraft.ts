import { isRecord } from '@/core/records'
import { workStorage } from '@/core/storage/workStorage'
import { trimmed } from '@/core/text/trimmed'

/** What the merchant edits, and saves in one go. */
export interface ProfileValues {
  nickname: string
  avatarUrl: string
}

export const isSameProfile = (a: ProfileValues, b: ProfileValues) =>
  a.nickname === b.nickname && a.avatarUrl === b.avatarUrl

/** 1 to 30 characters on one line, however many bytes they take. */
export const isDisplayName = (name: string) => /^[^\u0000-\u001f\u007f]{1,30}$/u.test(trimmed(name))

const keyOf = (userId: number) => `tarvo-profile-editor-draft-v1:${userId}`

const isText = (value: unknown, longest: number): value is string =>
  typeof value === 'string' && value.length <= longest

/** Null when there is none that counts. Throws where the phone does not let it be read. */
export function readDraft(userId: number): ProfileValues | null {
  const draft: unknown = JSON.parse(workStorage().read(keyOf(userId), 'blocked') ?? 'null')
  if (!isRecord(draft) || draft.version !== 1 || !isRecord(draft.value)) return null
  const { nickname, avatarUrl } = draft.value
  return isText(nickname, 200) && isText(avatarUrl, 2000) ? { nickname, avatarUrl } : null
}

/** False when the draft would not outlast the page. */
export function writeDraft(userId: number, { nickname, avatarUrl }: ProfileValues): boolean {
  return workStorage().write(keyOf(userId), JSON.stringify({ version: 1, value: { nickname, avatarUrl } }))
}

/** False when it may still be there. */
export function removeDraft(userId: number): boolean {
  return workStorage().remove(keyOf(userId))
}
