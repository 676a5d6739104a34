export { default as kit } from 'vant/es/locale/lang/zh-CN'
/**
 * `import: 'default'` gives each file's parsed JSON rather than a module around it.
 */
export const texts = import.meta.glob<object>('/src/{core,account,app}/messages/*/zh-CN.json', {
  eager: true,
  import: 'default',
})
