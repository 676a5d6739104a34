import { computed, ref, watch } from 'vue'
import { refusalWords } from '@/billing/refusalWords'
import type { Character } from '@/core/api/characters'
import { within } from '@/core/async/within'
import { links } from '@/core/http/links'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { joined } from '@/core/text/joined'
import type { AiTemplateItem } from '../engine/draft/draftTemplate'
import { preferredTemplateRatio } from '../engine/draft/templateRatios'
import { useCreatorDraft } from '../engine/session/useCreatorDraft'
import type { DraftOnPage } from '../engine/session/useOpenedDraft'
import type { TemplateApplyReport } from './applyTemplate'
import { useTemplateBackdrop } from './backdrop/useTemplateBackdrop'
import { blockerText, changeText, costText, remainingText } from './formTexts'
import { templateProblems } from './templateProblems'
import { useTemplateCreation } from './useTemplateCreation'

/** The merchant has pressed a button. */
const PLAN_WITHIN = 3000

const takesCharacters = (item?: AiTemplateItem) =>
  item?.capabilities?.characters !== false || Boolean(item.officialCharacterId)

/** An ad in the making, as the template form shows it: what is missing, what it costs and what has changed by itself. */
export function useTemplateForm(opened: DraftOnPage) {
  const context = useContextStore()
  const isReadingFiles = ref(false)
  const isUploadingScene = ref(false)
  const isWorking = () => isReadingFiles.value || isUploadingScene.value
  const creator = useCreatorDraft(opened, { isWorking })
  const backdrop = useTemplateBackdrop(creator.work, isUploadingScene)
  const { draft, activity, isLocked } = creator.work
  const { accepted } = creator.generation

  /** The last change that the merchant is to know about. */
  const notice = ref('')
  const unfinishedSince = ref(opened.unfinishedSince ?? 0)
  /** Switched on, although none may be chosen now. */
  const wantsCharacter = ref(false)
  watch(draft, () => {
    notice.value = ''
    unfinishedSince.value = 0
    wantsCharacter.value = false
  })
  const hasCharacter = computed(() => draft.value.characters.length > 0)
  const isCharacterOn = computed(() => wantsCharacter.value || hasCharacter.value)

  function tellChange(item: AiTemplateItem, report: TemplateApplyReport): void {
    notice.value = ''
    if (!report.previous) return
    const losesCharacter = !takesCharacters(item) && hasCharacter.value
    if (!takesCharacters(item)) wantsCharacter.value = false
    if (losesCharacter) template.templateCharacter.choose([])
    notice.value = changeText(item, report, draft.value, losesCharacter)
  }

  const template = useTemplateCreation(creator, {
    blocked: () => blockers.value.length > 0,
    keepScene: () => draft.value.scene !== 'menu' && draft.value.dialogue?.sceneConfirmed === true,
    afterApply: tellChange,
  })
  const { currentTemplate, templateReady, templateCharacter, canGenerate, rightsOpen } = template

  const hasCharacters = computed(
    () =>
      takesCharacters(currentTemplate.value) ||
      Boolean(draft.value.template?.officialCharacterId) ||
      hasCharacter.value,
  )
  const problems = computed(() =>
    templateProblems(draft.value, {
      templateReady: templateReady.value,
      characterFailed: templateCharacter.failed.value,
      allowCharacters: hasCharacters.value,
      mediaBusy: activity.value === 'uploading' || isWorking(),
      characterOn: isCharacterOn.value,
      storeIds: context.stores.map(({ id }) => id),
      backdropUnavailable: backdrop.isGone.value,
    }),
  )
  const blockers = computed(() => {
    const isCharacterComing = templateCharacter.pending.value && t('tplForm.missing_characterLoading')
    return [...problems.value.map(blockerText), ...(isCharacterComing ? [isCharacterComing] : [])]
  })

  const { plan } = creator
  /** Why the plan would not pay for it, as far as is known. */
  const refusal = computed(() => {
    const reason = plan.terms.value?.blockReason
    return reason ? refusalWords(reason, plan.summary.value).title : ''
  })
  const isAskingPlan = ref(false)
  /** Nobody reads and confirms the rights to be refused then. */
  async function askForRights(): Promise<void> {
    if (isAskingPlan.value) return
    isAskingPlan.value = true
    await within(PLAN_WITHIN, plan.load()).catch(() => {})
    isAskingPlan.value = false
    const reason = plan.terms.value?.blockReason
    if (reason) links.showBillingBlock(reason)
    else if (canGenerate.value) rightsOpen.value = true
  }

  const cost = computed(() => costText(creator.plan.terms.value, draft.value))
  const remaining = computed(() => remainingText(creator.plan.terms.value, draft.value))

  function change(item: AiTemplateItem): void {
    const { template: before, ratio, outputType } = draft.value
    if (item.key === before?.key) return
    const next = preferredTemplateRatio(item, ratio)
    const isUnfit = creator.editing.isSpecLocked.value && (item.media !== outputType || next !== ratio)
    if (isUnfit) notice.value = t('creatorFlow.specLockedHint')
    else template.applyTemplate(item, next)
  }

  return {
    creator,
    template,
    notice,
    unfinishedSince,
    earlier: opened.earlier,
    backdrop,
    isReadingFiles,
    blockers,
    hasTooManyPictures: computed(() => problems.value.some(({ code }) => code === 'imageLimit')),
    refusal,
    isAskingPlan,
    cost,
    remaining,
    costLine: computed(() => joined(cost.value, remaining.value)),
    change,
    characters: {
      isOffered: hasCharacters,
      isOn: isCharacterOn,
      toggle(isOn: boolean): void {
        if (isLocked.value) return
        wantsCharacter.value = isOn
        if (!isOn && hasCharacter.value) templateCharacter.choose([])
      },
      choose(characters: readonly Character[]): void {
        if (isLocked.value) return
        // Whoever takes the only one out may be about to take another.
        wantsCharacter.value = true
        templateCharacter.choose(characters)
      },
    },
    submit(): void {
      if (!canGenerate.value) return
      if (accepted.value) void template.generate()
      else void askForRights()
    },
  }
}

export type TemplateForm = ReturnType<typeof useTemplateForm>
