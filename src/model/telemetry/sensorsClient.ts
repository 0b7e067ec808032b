import sensors from 'sa-sdk-javascript/sensorsdata.es6.min.js'
import type { AnalyticsClient } from './SensorsAnalyticsService'

/** What the client adds by itself and what may hold the learner's words: texts of buttons, and addresses behind the "?". */
function removeWords({ properties }: { properties: Record<string, unknown> }) {
  delete properties.$element_content
  delete properties.$url_query
  for (const name of ['$url', '$referrer', '$latest_landing_page', '$latest_referrer'])
    if (name in properties) properties[name] = String(properties[name]).split('?')[0]
}

/** The client of the analytics service. It also counts starts, pages and clicks. */
export function startSensors(url: string): AnalyticsClient {
  sensors.init({
    server_url: url,
    show_log: false,
    send_type: 'beacon',
    is_track_single_page: true,
    heatmap: { clickmap: 'default', scroll_notice_map: 'not_collect' },
  })
  sensors.registerPropertyPlugin({ properties: removeWords })
  sensors.quick('autoTrack')
  return {
    login: (userId) => sensors.login(userId),
    bind: (key, value) => sensors.bind(key, value),
    unbind: (key, value) => sensors.unbind(key, value),
    async send(events) {
      for (const { event, time, properties } of events) sensors.track(event, { ...properties, $time: new Date(time) })
      return []
    },
  }
}
