// Only ever imported when it is needed, so that the plugin is no part of an ordinary start.
export { SocialLogin } from '@capgo/capacitor-social-login'
