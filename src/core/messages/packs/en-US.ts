export { default as kit } from 'vant/es/locale/lang/en-US'
/**
 * These three areas are the ones that the shop pack's negated pattern leaves out.
 */
export const texts = import.meta.glob<object>('/src/{core,account,app}/messages/*/en-US.json', {
  eager: true,
  import: 'default',
})
