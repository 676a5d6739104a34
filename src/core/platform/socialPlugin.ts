export { SocialLogin } from '@capgo/capacitor-social-login'
