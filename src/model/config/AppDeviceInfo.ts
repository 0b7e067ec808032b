import { log, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { Device } from '#/platform/Device'
import { Preferences } from '#/platform/Preferences'

/** The device as the services know it. */
export class AppDeviceInfo {
  static make = ({ get }: Services) => new AppDeviceInfo(get(Device), get(Preferences))

  platform = 'android'
  platformVersion = ''
  model = ''
  timezone = 'UTC'
  timezoneOffset = '+00:00'
  /** A random number, drawn once: it tells nothing of the device or its owner. */
  readonly deviceId: string

  constructor(
    private readonly device: Pick<Device, 'facts' | 'timeZone'>,
    preferences: Pick<Preferences, 'get' | 'set'>,
  ) {
    this.deviceId = preferences.get('device_id') || crypto.randomUUID()
    preferences.set('device_id', this.deviceId)
  }

  /** Reads what the device tells of itself; what it keeps to itself stays as it is. */
  async init(): Promise<void> {
    try {
      const { name, offset } = this.device.timeZone()
      this.timezone = name
      this.timezoneOffset = offset
    } catch (exception) {
      logWarning(`获取时区信息失败: ${exception}`)
    }
    try {
      const facts = await this.device.facts()
      log(`DeviceInfo: ${JSON.stringify(facts)}`)
      this.platform = 'Android'
      this.platformVersion = facts.platformVersion
      this.model = facts.model
    } catch (exception) {
      logWarning(`Platform: android  getDeviceInfo on error: ${exception}`)
    }
  }
}
