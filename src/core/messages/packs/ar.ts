export { default as kit } from 'vant/es/locale/lang/ar-SA'
/**
 * Eager, so importing this module brings the texts themselves, not loader functions.
 */
export const texts = import.meta.glob<object>('/src/{core,account,app}/messages/*/ar.json', {
  eager: true,
  import: 'default',
})
