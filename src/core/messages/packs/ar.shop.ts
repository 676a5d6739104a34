/**
 * Loads each area's Arabic texts at once, keyed by path, except core, account and app.
 */
export const texts = import.meta.glob<object>(
  ['/src/*/messages/*/ar.json', '!/src/{core,account,app}/messages/**'],
  { eager: true, import: 'default' },
)
