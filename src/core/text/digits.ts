/** The zeros of the digits that Arabic, Persian and Chinese keyboards type. */
const OTHER_ZEROS = [0x0660, 0x06f0, 0xff10]

/** The text with its digits as 0 to 9, whichever keyboard typed them. */
export function plainDigits(text: string): string {
  return text.replace(/\p{Nd}/gu, (digit) => {
    const value = digit.charCodeAt(0)
    const zero = OTHER_ZEROS.find((first) => value >= first && value <= first + 9)
    return zero ? String(value - zero) : digit
  })
}
