/**
 * Loads each area's zh-HK texts at once, keyed by path, except core, account and app.
 */
export const texts = import.meta.glob<object>(
  ['/src/*/messages/*/zh-HK.json', '!/src/{core,account,app}/messages/**'],
  { eager: true, import: 'default' },
)
