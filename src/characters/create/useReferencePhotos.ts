import { ref } from 'vue'
import { uploadImage } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'
import { joinedSentences } from '@/core/text/joined'
import { CHARACTER_REFS_MAX, referencesOf, type CharacterDraft } from './characterDraft'

/** Uploads the photos that a character is to take after, one after another. */
export function useReferencePhotos(draft: CharacterDraft) {
  const begin = latestWins()
  const isUploading = ref(false)

  /** Adds those that fit and can be used. The result tells what has become of the others. */
  async function add(files: readonly File[]): Promise<string> {
    const isCurrent = begin()
    const free = CHARACTER_REFS_MAX - referencesOf(draft).length
    const notices = new Set<string>()
    if (files.length > free) notices.add(t('charCreate.photoLimit'))
    isUploading.value = true
    try {
      for (const file of files.slice(0, free)) {
        const photo = await prepareImageFile(file)
        if (!isCurrent()) return ''
        if (!photo.ok) {
          notices.add(t(imageProblemKey(photo.problem)))
          continue
        }
        const { url } = (await uploadImage(photo.file)).data
        if (!isCurrent()) return ''
        if (!draft.photos.includes(url)) draft.photos.push(url)
      }
    } catch {
      notices.add(t('charCreate.uploadFailed'))
    }
    if (!isCurrent()) return ''
    isUploading.value = false
    return joinedSentences(...notices)
  }

  return { isUploading, add }
}
