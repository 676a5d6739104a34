/** Each run of line breaks ends a paragraph; blank ones are none. */
export function paragraphsOf(content: string | null | undefined): string[] {
  return (content ?? '')
    .split(/[\r\n]+/)
    .map((paragraph) => paragraph.trim())
    .filter(Boolean)
}
