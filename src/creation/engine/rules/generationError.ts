/** Of an order that never reached the service. */
export const ORDER_LOST = 'order lost'

/** What the texts of failed generations contain, in English or Chinese. The first rule that matches decides. */
const rules: readonly (readonly [pattern: RegExp, key: string])[] = [
  [new RegExp(`^${ORDER_LOST}$`), 'aic.orderLost'],
  [/confirmed_copy_layout/, 'creator.layoutFailed'],
  [/confirmed_media_missing/, 'creator.mediaFailed'],
  [
    /download POE image|generated (video|image).*persist|template_result_save_failed|media download/i,
    'creatorFlow.resultSaveFailed',
  ],
  [/download.*(url|image)|(url|image).*download|fetch.*image/i, 'creatorFlow.referenceFailed'],
  [/sensitive|moderation|content.?policy|risk.?control|敏感|审核|審核/i, 'creatorFlow.contentRejected'],
]

/** The key of what the merchant reads when a generation fails with this text. */
export function generationErrorKey(text: string): string {
  return rules.find(([pattern]) => pattern.test(text))?.[1] ?? 'creatorFlow.generationFailed'
}
