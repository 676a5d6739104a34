/** An input method confirms or gives up its word with this key. Safari says so by the key's number alone. */
export function isForInputMethod({ isComposing, keyCode }: KeyboardEvent): boolean {
  return isComposing || keyCode === 229
}
