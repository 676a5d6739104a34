export { default as kit } from 'vant/es/locale/lang/zh-HK'
/**
 * Keys are full file paths, so equal folder names in two areas don't collide.
 */
export const texts = import.meta.glob<object>('/src/{core,account,app}/messages/*/zh-HK.json', {
  eager: true,
  import: 'default',
})
