import axios from 'axios'
import { settings } from '@/settings'

export const transport = axios.create({ baseURL: `${settings.serviceUrl}/api/v1`, timeout: 30_000 })
