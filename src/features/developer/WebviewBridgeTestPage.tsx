/*
 * Checks that the bundled test page can be read, then offers a button that opens it in the web
 * view. The status moves from loading to ready or to an error, and that decides whether a spinner,
 * the button or the message is shown.
 */
import { useEffect, useState } from 'react'
import { useService } from '#/base/react'
import { readAsset } from '#/platform/readAsset'
import { Button } from '#/ui/controls'
import { Spinner } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { openWebPage } from '#/views/web/openWebPage'
import styles from './WebviewBridgeTestPage.module.css'

const file = 'data/mock/webview_bridge_test.html'
const title = 'H5 测试页'

/** Opens a web page that tries links into the app and all that scripts may ask of it. */
export function WebviewBridgeTestPage() {
  const navigator = useService(Navigator)
  // The failure is the one object among two strings, so typeof tells it apart in the markup and
  // gives access to its error text.
  const [status, setStatus] = useState<'loading' | 'ready' | { readonly error: string }>('loading')
  useEffect(() => {
    readAsset(file).then(
      () => setStatus('ready'),
      (exception) => setStatus({ error: String(exception) }),
    )
  }, [])

  return (
    <BasePage title="H5 桥接测试" leading={<BackIconPanel />}>
      <div className={styles.column}>
        <h2 className={styles.heading}>说明</h2>
        <p className={styles.text}>
          测试页检查从网页打开应用内页面的链接（应用自己的 scheme 和分享链接），以及 openExternal、closePage
          等脚本方法。请在应用内、已登录的状态下使用。
        </p>
        {status === 'loading' && <Spinner size={28} label="加载中" />}
        {status === 'ready' && (
          <Button onClick={() => openWebPage(navigator, title, `asset://assets/${file}`)}>打开 {title}</Button>
        )}
        {typeof status === 'object' && (
          <p className={styles.error} role="alert">
            加载失败: {status.error}
          </p>
        )}
        <p className={styles.note}>assets/{file}</p>
      </div>
    </BasePage>
  )
}
