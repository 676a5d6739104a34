/*
 * Finds a provider's mark by the key that names the provider.
 */
import apple from './marks/apple.svg'
import facebook from './marks/facebook.svg'
import google from './marks/google.svg'

export const providerMarks = { google, apple, facebook }
