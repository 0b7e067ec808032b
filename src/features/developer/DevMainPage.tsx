import { useEffect, useState } from 'react'
import { useLatest, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { DevMode } from '#/model/profile/DevMode'
import { type ItemModel, VerticalListView } from '#/ui/list'
import { Navigator, useRoute } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { GroupPanel, GroupView } from '#/ui/panel'
import styles from './DevMainPage.module.css'
import { Field } from './Field'

/** The developer's switches, and the way to the pages on which single parts of the app are tried by hand. */
export function DevMainPage() {
  const sprintf = useSprintf()
  const devMode = useService(DevMode)
  const navigator = useService(Navigator)
  const { proxyHostname, proxyPort, testServer } = useStore(devMode, (state) => state)
  const { devModeEnable, showFloatingButton, proxyEnable, testServerEnable } = devMode
  const [host, setHost] = useState(proxyHostname ?? '')
  const [port, setPort] = useState(proxyPort ?? '')
  const [server, setServer] = useState(testServer ?? '')
  useSavingAtEnd(() => {
    void devMode.setProxy(host, port)
    void devMode.setTestServer({ server })
  })

  const switchDevMode = (isOn: boolean) => {
    if (!isOn) setServer('') // it is forgotten, and must not come back with the next saving
    void devMode.setDevModeEnable(isOn)
  }
  const page = (title: string, name: string): ItemModel => ({
    type: 'text',
    title,
    onTap: () => void navigator.navigateTo(name),
  })
  const switches: ItemModel[] = [
    { type: 'switch', title: sprintf('Open developer options'), value: devModeEnable, onTap: switchDevMode },
    {
      type: 'switch',
      title: sprintf('Open Console'),
      value: showFloatingButton,
      isEnabled: devModeEnable,
      onTap: (isOn) => void devMode.setFloatingButton(isOn),
    },
    {
      type: 'switch',
      title: sprintf('Manual Proxy'),
      value: proxyEnable,
      isEnabled: devModeEnable,
      onTap: (enable) => void devMode.setProxy(host, port, { enable }),
      children: (
        <div className={styles.fields}>
          <Field
            caption="Hostname"
            hint="proxy.example.com"
            value={host}
            onChange={setHost}
            isEnabled={proxyEnable}
            inputMode="email"
          />
          <Field
            caption="Port"
            hint="8080"
            value={port}
            onChange={setPort}
            isEnabled={proxyEnable}
            inputMode="numeric"
          />
          <p className={styles.note}>A browser keeps to the proxy of the device; this one is only shown.</p>
        </div>
      ),
    },
    {
      type: 'switch',
      title: sprintf('Test Server'),
      value: testServerEnable,
      isEnabled: devModeEnable,
      onTap: (enable) => void devMode.setTestServer({ enable, server }),
      children: (
        <div className={styles.fields}>
          <Field
            caption="Test Server"
            hint="test.example.com"
            value={server}
            onChange={setServer}
            isEnabled={testServerEnable}
            inputMode="email"
          />
        </div>
      ),
    },
  ]
  return (
    <BasePage title={sprintf('Developer Options')} leading={<BackIconPanel />} isResizedForKeyboard>
      <GroupView>
        <GroupPanel padding={0}>
          <VerticalListView items={switches} />
        </GroupPanel>
      </GroupView>
      {devModeEnable && (
        <GroupView>
          <GroupPanel padding={0}>
            <VerticalListView
              items={[
                page('Test', '/dev/test'),
                page('ClickWheel Seek Demo', '/dev/seek'),
                page('路由测试', '/dev/routes'),
                page('H5 桥接测试', '/dev/web'),
                page(sprintf('Icon Preview'), '/dev/icons'),
                page('R2 上传测试', '/dev/uploads'),
              ]}
            />
          </GroupPanel>
        </GroupView>
      )}
    </BasePage>
  )
}

/** What was typed holds from the moment on in which the page closes, whichever way it does. */
function useSavingAtEnd(save: () => void) {
  const latest = useLatest(save)
  const { isLeaving } = useRoute()
  useEffect(() => {
    if (isLeaving) latest.current()
  }, [isLeaving, latest])
}
