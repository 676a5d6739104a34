/** What a display in Mei's shop receives: her own two bands, the neighbours and whoever walks by. */
export interface StreetWifi {
  ssid: string
  rssi: number
  band: '2.4' | '5'
  security: string
  password?: string
  /** Has to be typed by hand. */
  isHidden?: boolean
  /** What goes wrong although the password is right. */
  problem?: 'dhcp_failed' | 'no_internet'
  /** What happens when a display wants to go back from here to the network before. Otherwise it does, and says so. */
  wayBack?: 'fails' | 'takes long'
}

export const SHOP_WIFI = 'MeiNoodles'

export const STREET: readonly StreetWifi[] = [
  { ssid: SHOP_WIFI, rssi: -58, band: '2.4', security: 'WPA2', password: 'wonton-2026' },
  { ssid: SHOP_WIFI, rssi: -44, band: '5', security: 'WPA2', password: 'wonton-2026' },
  { ssid: 'MeiNoodles-Guest', rssi: -47, band: '5', security: 'OPEN', problem: 'no_internet' },
  { ssid: '陳記燒臘', rssi: -61, band: '2.4', security: 'WPA2', password: 'charsiu-888' },
  { ssid: 'Jade & Pearl Jewellery', rssi: -66, band: '5', security: 'WPA3', password: 'jade' },
  {
    ssid: 'HarbourTea_2F',
    rssi: -69,
    band: '2.4',
    security: 'WPA2',
    password: 'milktea-2f',
    problem: 'no_internet',
    wayBack: 'takes long',
  },
  { ssid: '金輝大藥房-5G', rssi: -72, band: '5', security: 'WPA2', password: 'kamfai-5g' },
  {
    ssid: "Ka Yan's phone",
    rssi: -74,
    band: '2.4',
    security: 'WPA2',
    password: 'kayankayan',
    problem: 'dhcp_failed',
    wayBack: 'fails',
  },
  { ssid: 'Nathan Road Free Wi-Fi', rssi: -77, band: '2.4', security: 'OPEN' },
  { ssid: 'TILL-PRINTER-04', rssi: -79, band: '2.4', security: 'WEP' },
  { ssid: 'Golden Court Management Office', rssi: -80, band: '2.4', security: 'WPA2' },
  { ssid: 'BankStaff', rssi: -84, band: '5', security: 'WPA2-ENTERPRISE' },
  { ssid: 'Mei Office', rssi: -52, band: '5', security: 'WPA2', password: 'back-office', isHidden: true },
]
