import { ref, watch } from 'vue'
import { CHARACTER_NAME_MAX } from '@/core/api/characters'
import { uploadImage } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { isRefused } from '@/core/http/errors'
import { checkImageType, imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import { asRecord, asText } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'
import { characterCount, cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { saveCharacterOnce } from '@/generation/saveCharacterOnce'

/** Makes a finished picture of the merchant's own a character. */
export function useCharacterImport() {
  const begin = latestWins()
  const record = storedRecord({
    key: userKey('character-import', useUserStore().userInfo?.id),
    storage: 'work',
    read: (value) => ({ url: asText(asRecord(value).url), name: asText(asRecord(value).name) }),
  })
  const kept = record.read()
  const url = ref(kept?.url ?? '')
  const name = ref(kept?.name ?? '')
  watch([url, name], () => (isEmpty() ? record.remove() : record.write({ url: url.value, name: name.value })))
  const isBusy = ref(false)
  /** The key of what went wrong. */
  const problem = ref('')
  /** The picture that was sent to the library last. */
  let sentUrl = url.value
  let savedId: number | null = null

  const isEmpty = () => !url.value && !trimmed(name.value)
  function empty(): void {
    url.value = name.value = problem.value = sentUrl = ''
  }

  /** Runs one thing at a time; its result is the key of what went wrong. */
  async function run(work: () => Promise<string>): Promise<boolean> {
    const isCurrent = begin()
    isBusy.value = true
    problem.value = ''
    const wrong = await work()
    if (!isCurrent()) return false
    problem.value = wrong
    isBusy.value = false
    return !wrong
  }

  async function upload(file: File): Promise<string> {
    const picture = await prepareImageFile(file)
    if (!picture.ok) return imageProblemKey(picture.problem)
    try {
      url.value = (await uploadImage(picture.file)).data.url
      return ''
    } catch {
      return 'charCreate.uploadFailed'
    }
  }

  async function pick(file: File): Promise<void> {
    if (isBusy.value) return
    const wrong = checkImageType(file)
    if (wrong) return void (problem.value = imageProblemKey(wrong))
    if (!trimmed(name.value)) name.value = cutText(file.name.replace(/\.[^.]*$/, ''), CHARACTER_NAME_MAX)
    await run(() => upload(file))
  }

  async function send(character: { url: string; name: string }): Promise<string> {
    const isRepeat = sentUrl === character.url
    sentUrl = character.url
    try {
      savedId = await saveCharacterOnce(character, isRepeat)
      return ''
    } catch (error) {
      return isRefused(error) ? 'charCreate.importFailed' : 'common.unconfirmed'
    }
  }

  /** Gives the character's id once it stands in the library. */
  async function save(): Promise<number | null> {
    if (isBusy.value) return null
    const character = { url: url.value, name: trimmed(name.value) }
    const length = characterCount(character.name)
    if (!character.url) problem.value = 'charCreate.importNeedImage'
    else if (length === 0 || length > CHARACTER_NAME_MAX) problem.value = 'charCreate.importNeedName'
    else if (await run(() => send(character))) return savedId
    return null
  }

  return { url, name, isBusy, problem, empty, pick, save, isEmpty }
}
