import { nextTick, ref, shallowRef, watch, type Ref } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { apiClient } from '@/core/http/client'
import { isAIConsentRequiredError, serviceErrorText } from '@/core/http/errors'
import { readAnswer } from '@/core/http/readAnswer'
import { t } from '@/core/messages/catalog'
import { asRecord, asText } from '@/core/records'
import { typedLength } from '@/core/text/lengths'
import type { CreationDraft } from '../../engine/draft/creationDraft'
import { buildCopyAssistRequest, type CopyAssistRequest, type CopySuggestion } from './copyAssistRequest'

export const MAX_COPY = 300

/** Half a suggestion is none. */
function readSuggestion(value: unknown): CopySuggestion | null {
  const { headline, sellingPoints } = asRecord(value)
  const texts = { headline: asText(headline).trim(), sellingPoints: asText(sellingPoints).trim() }
  return texts.headline && texts.sellingPoints ? texts : null
}

function requestCopyAssist(request: CopyAssistRequest) {
  const options = { timeout: 60_000, silent: true, aiProcessing: true } as const
  return readAnswer(apiClient.post('/ai/copy-assist', request, options), readSuggestion)
}

type Copy = Pick<CreationDraft, 'theme' | 'facts'>
const copyOf = ({ theme, facts }: Copy): Copy => ({ theme, facts })

/** The AI suggests the words of an ad. They stand beside the merchant's own until these are to be replaced. */
export function useCopyAssist(draft: Ref<CreationDraft>) {
  const begin = latestWins()
  const isAsking = ref(false)
  const problem = ref('')
  const suggestion = shallowRef<CopySuggestion | null>(null)
  /** The merchant's own words, until they type again. */
  const before = shallowRef<Copy | null>(null)
  let written: Copy | null = null

  watch(draft, () => {
    begin()
    isAsking.value = false
    problem.value = ''
    suggestion.value = null
    before.value = null
  })
  watch([() => draft.value.theme, () => draft.value.facts], ([theme, facts]) => {
    problem.value = ''
    if (theme !== written?.theme || facts !== written.facts) before.value = null
  })

  /** Another one differs from what was suggested last. */
  async function ask(another = false): Promise<void> {
    if (isAsking.value) return
    problem.value = ''
    const texts = Object.values(copyOf(draft.value))
    if (texts.some((text) => typedLength(text) > MAX_COPY)) {
      problem.value = t('tplForm.assistTooLong')
      return
    }
    const request = buildCopyAssistRequest(draft.value, another ? suggestion.value : null)
    if (!request) {
      problem.value = t('tplForm.assistEmpty')
      return
    }
    const isCurrent = begin()
    isAsking.value = true
    try {
      const { data } = await requestCopyAssist(request)
      if (isCurrent()) suggestion.value = data
    } catch (error) {
      // Whoever declined AI processing knows why nothing comes.
      if (isCurrent() && !isAIConsentRequiredError(error))
        problem.value = serviceErrorText(error).trim() || t('tplForm.assistFailed')
    }
    if (isCurrent()) isAsking.value = false
  }

  function write(copy: Partial<Copy>): Promise<void> {
    written = { ...copyOf(draft.value), ...copy }
    Object.assign(draft.value, copy)
    return nextTick()
  }

  return {
    isAsking,
    problem,
    suggestion,
    before,
    ask,
    apply(copy: Partial<Copy>): Promise<void> {
      before.value ??= copyOf(draft.value)
      return write(copy)
    },
    async undo(): Promise<void> {
      if (before.value) await write(before.value)
      before.value = null
    },
  }
}
