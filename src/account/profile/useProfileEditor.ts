import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { showToast } from 'vant'
import { formErrorText, type FormError } from '@/account/shared/formError'
import { getProfile, updateProfile } from '@/core/api/auth'
import { changeErrorText } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { errorReason, isRefused } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import {
  isDisplayName,
  isSameProfile,
  readDraft,
  removeDraft,
  writeDraft,
  type ProfileValues,
} from './profileDraft'
import { useEmailAddress } from './useEmailAddress'

export type ProfileEditor = ReturnType<typeof useProfileEditor>

const valuesOf = ({ nickname, username, avatarUrl }: UserInfo): ProfileValues => ({
  nickname: nickname || username || '',
  avatarUrl: avatarUrl || '',
})

/** A merchant's name and picture, from the service to the draft and back. The e-mail address is saved by itself. */
export function useProfileEditor() {
  const user = useUserStore()
  const begin = latestWins()
  /** Asked after every wait: an answer counts only for the profile that was shown before it. */
  let isStillShown = () => false

  const stage = ref<'loading' | 'failed' | 'loaded'>('loading')
  const saved = ref<ProfileValues>({ nickname: '', avatarUrl: '' })
  const edited = ref(saved.value)
  const isDirty = computed(() => stage.value === 'loaded' && !isSameProfile(edited.value, saved.value))
  /** Of the profile that the edits are based on. */
  let version: number | undefined
  /** What the service may have saved without an answer. */
  let unanswered: ProfileValues | null = null
  const hasConflict = ref(false)
  const isDraftKept = ref(true)

  const saving = ref(false)
  const busyParts = reactive({ password: false, avatar: false })
  const email = useEmailAddress({ visit: () => isStillShown, take: takeEmail })
  const isBusy = computed(
    () => saving.value || email.isChanging.value || busyParts.password || busyParts.avatar,
  )

  const status = shallowRef<{ words: FormError; isError: boolean } | null>(null)
  const say = (key: string) => void (status.value = { words: { key }, isError: false })
  /** Gives the words back, for whoever else asked. */
  function complain(words: FormError): string {
    status.value = { words, isError: true }
    return formErrorText(words)
  }

  function show(profile: UserInfo): void {
    user.setUserInfo(profile)
    saved.value = edited.value = valuesOf(profile)
    version = Number.isInteger(profile.profileVersion) ? profile.profileVersion : undefined
    hasConflict.value = false
    unanswered = null
  }

  /** An own save without an answer would count as somebody else's. */
  async function findOwnSave(): Promise<void> {
    if (!unanswered) return
    const { data } = await getProfile()
    if (isSameProfile(valuesOf(data), unanswered)) version = data.profileVersion
    unanswered = null
  }

  function merge(answer: Partial<UserInfo>): void {
    if (user.userInfo) user.setUserInfo({ ...user.userInfo, ...answer })
  }

  function takeEmail(answer: Partial<UserInfo>): void {
    merge(answer)
    // A larger step means that name or picture were changed elsewhere: the next save has to find out.
    if (version !== undefined && answer.profileVersion === version + 1) version = answer.profileVersion
  }

  function restoreDraft(userId: number): void {
    try {
      const draft = readDraft(userId)
      if (!draft || isSameProfile(draft, saved.value)) return
      edited.value = draft
      say('set.draftRestored')
    } catch {
      complain({ key: 'set.draftRestoreFailed' })
    }
  }

  /** `typed` is still on its way into the profile, and the phone may close the app before it is there. */
  function keepDraft(typed: Partial<ProfileValues> = {}): void {
    const userId = user.userInfo?.id
    if (!userId || stage.value !== 'loaded') return
    const draft = { ...edited.value, ...typed }
    isDraftKept.value = isSameProfile(draft, saved.value) ? removeDraft(userId) : writeDraft(userId, draft)

    // Any other line outlasts the edits.
    const says = (...keys: string[]) => {
      const words = status.value?.words
      return words !== undefined && 'key' in words && keys.includes(words.key)
    }
    if (!isDraftKept.value) complain({ key: 'set.draftStoreFailed' })
    else if (isDirty.value && (!status.value || says('set.changesSaved', 'set.draftStoreFailed')))
      say('set.unsavedNote')
    else if (!isDirty.value && says('set.unsavedNote', 'set.draftStoreFailed')) status.value = null
  }

  function edit(change: Partial<ProfileValues>): void {
    edited.value = { ...edited.value, ...change }
    keepDraft()
  }

  function discard(): void {
    edit(saved.value)
  }

  async function load(): Promise<void> {
    const isCurrent = (isStillShown = begin())
    void email.askForVerification()
    stage.value = 'loading'
    status.value = null
    try {
      const { data } = await getProfile()
      if (!isCurrent()) return
      show(data)
      restoreDraft(data.id)
      stage.value = 'loaded'
    } catch {
      if (isCurrent()) stage.value = 'failed'
    }
  }

  /** True when nothing is left to save, else why not. */
  async function save(): Promise<true | string> {
    if (!isDirty.value) return true
    if (isBusy.value) return t('set.saveFailed')
    if (!isDisplayName(edited.value.nickname)) return complain({ key: 'set.nicknameInvalid' })

    const isCurrent = isStillShown
    const before = edited.value
    const sent = { ...before, nickname: before.nickname.trim() }
    saving.value = true
    try {
      await findOwnSave()
      const { data } = await updateProfile({
        nickname: sent.nickname,
        ...(sent.avatarUrl !== saved.value.avatarUrl && { avatarUrl: sent.avatarUrl }),
        ...(version !== undefined && { expectedProfileVersion: version }),
      })
      if (!isCurrent()) return t('set.saveFailed')
      if (Number.isInteger(data.profileVersion)) version = data.profileVersion
      hasConflict.value = false
      merge(data)
      saved.value = { nickname: data.nickname ?? sent.nickname, avatarUrl: data.avatarUrl ?? sent.avatarUrl }
      if (edited.value === before) edited.value = saved.value
      say('set.changesSaved')
      keepDraft()
      showToast(t('set.profileSaved'))
      return true
    } catch (error) {
      if (!isRefused(error)) unanswered ??= sent
      const isConflict = errorReason(error) === 'profile_conflict'
      const words = isConflict
        ? { key: 'set.editor.conflict' }
        : { text: changeErrorText(error, t('set.saveFailed')) }
      if (!isCurrent()) return formErrorText(words)
      if (isConflict) hasConflict.value = true
      return complain(words)
    } finally {
      if (isCurrent()) saving.value = false
    }
  }

  /** Gives the edits up for what was saved elsewhere. */
  async function loadLatest(): Promise<void> {
    const isCurrent = isStillShown
    if (isBusy.value) return
    const isWanted = await useConfirmSheet({
      title: t('set.editor.loadLatestTitle'),
      message: t('set.editor.loadLatestMessage'),
      confirmText: t('set.editor.loadLatestConfirm'),
    })
    if (!isWanted || !isCurrent() || isBusy.value) return
    saving.value = true
    try {
      const { data } = await getProfile()
      if (!isCurrent()) return
      show(data)
      keepDraft()
      say('set.editor.latestLoaded')
    } catch {
      if (isCurrent()) complain({ key: 'set.editor.loadLatestFailed' })
    } finally {
      if (isCurrent()) saving.value = false
    }
  }

  watch(
    () => user.userInfo?.id,
    (id) => {
      saving.value = false
      email.isChanging.value = false
      if (id) void load()
    },
    { immediate: true },
  )

  return reactive({
    stage,
    edited,
    isDirty,
    hasConflict,
    isDraftKept,
    saving,
    busyParts,
    isBusy,
    status,
    load,
    edit,
    keepDraft,
    discard,
    save,
    loadLatest,
    email,
  })
}
