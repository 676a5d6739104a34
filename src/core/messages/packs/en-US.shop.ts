/**
 * Loads each area's English texts at once, keyed by path, except core, account and app.
 */
export const texts = import.meta.glob<object>(
  ['/src/*/messages/*/en-US.json', '!/src/{core,account,app}/messages/**'],
  { eager: true, import: 'default' },
)
