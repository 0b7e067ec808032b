/*
 * Builds addresses from typed fields and hands them to the navigator, in two independent cards.
 * One opens a page of the app by path and query, the other opens the /web route with a web address
 * and display settings packed into its query. Both trim their input and answer an empty address
 * with a toast instead of navigating. What is typed lives in each card's own state and goes
 * nowhere until its button is pressed.
 */
import { useState } from 'react'
import { utf8Encode } from '#/base/encoding'
import { useService } from '#/base/react'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Button, Chips } from '#/ui/controls'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { ControlCard, ItemTile } from '#/ui/panel'
import { Toasts } from '#/ui/toast'
import { Field } from './Field'

const quickRoutes = ['/home', '/about', '/language', '/word/search', '/dev']
const samplePages = ['/share/demo', '/article/123', '/about']

/** Opens any page by its name, and any web page inside the app. */
export function RouteTestPage() {
  return (
    <BasePage title="路由测试" leading={<BackIconPanel />} isResizedForKeyboard>
      <NativeRoutes />
      <WebRoutes />
    </BasePage>
  )
}

/**
 * Keeps path and query apart while they are edited and joins them when the button is pressed.
 */
function NativeRoutes() {
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  const [path, setPath] = useState('/home')
  const [query, setQuery] = useState('')
  const [clearStack, setClearStack] = useState(false)

  const open = () => {
    const name = path.trim()
    if (name === '') return showToast('请输入路由 path')
    // Question marks are dropped wherever they stand, because the one that separates path and
    // query is added below. A query may thus be pasted with or without its leading mark.
    const parameters = query.trim().replaceAll('?', '')
    // The slash and the question mark are added when needed: "about" with "?a=1" becomes
    // "/about?a=1", while "/about" with an empty query stays "/about" without a trailing mark.
    const address = (name.startsWith('/') ? name : `/${name}`) + (parameters && `?${parameters}`)
    void navigator.navigateTo(address, { clearStack })
  }
  // A quick route fills in the path and empties the query, so that parameters typed for another
  // route do not travel along. It does not navigate yet.
  const choose = (route: string) => {
    setPath(route)
    setQuery('')
  }
  return (
    <ControlCard title="原生路由跳转测试">
      <Field caption="路由 path" hint="/home /about /language" value={path} onChange={setPath} />
      <Field caption="Query 参数（可选）" hint="key=value&foo=bar" value={query} onChange={setQuery} />
      <Chips caption="快捷路由" values={quickRoutes} onChoose={choose} />
      <ItemTile type="switchItem" title="clearStack：true 时清空栈并跳转" value={clearStack} onTap={setClearStack} />
      <Button onClick={open}>跳转原生路由</Button>
    </ControlCard>
  )
}

function WebRoutes() {
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  // The server says where the app's own web pages lie.
  const { privacyPolicyUrl } = useService(ProfileStore).state.appConfigInfo
  // Checking with canParse first matters because the URL constructor throws on an address it
  // cannot parse, which would break the rendering. In that case host is empty and the sample chips
  // put the bare path into the field.
  const host = URL.canParse(privacyPolicyUrl) ? new URL(privacyPolicyUrl).origin : ''
  // The profile's address is merely the starting value. If it changes later, the hint and the host
  // follow, but the field keeps what it holds.
  const [address, setAddress] = useState(privacyPolicyUrl)
  const [title, setTitle] = useState('路由H5测试页')
  const [showTitle, setShowTitle] = useState(true)
  const [javascriptEnable, setJavascriptEnable] = useState(true)
  const [redirectScheme, setRedirectScheme] = useState('tavrino')
  const [redirectHost, setRedirectHost] = useState('')

  const open = () => {
    if (address.trim() === '') return showToast('请输入 H5 地址')
    // Entries that do not apply turn into an empty string or false, and filter(Boolean) removes
    // them before joining. The two switches are written only when they are off. With the title,
    // scheme and host empty and showTitle off, the result is "/web?url=…&showTitle=false".
    const parameters = [
      `url=${utf8Encode(address.trim())}`,
      title.trim() && `title=${utf8Encode(title.trim())}`,
      !showTitle && 'showTitle=false',
      !javascriptEnable && 'javascriptEnable=false',
      redirectScheme.trim() && `redirectScheme=${redirectScheme.trim()}`,
      redirectHost.trim() && `redirectHost=${redirectHost.trim()}`,
    ]
    void navigator.navigateTo(`/web?${parameters.filter(Boolean).join('&')}`)
  }
  return (
    <ControlCard title="H5 页面路由测试">
      <Field caption="H5 地址" hint={privacyPolicyUrl} value={address} onChange={setAddress} />
      <Field caption="标题（可选）" value={title} onChange={setTitle} />
      <Chips caption="示例 H5" values={samplePages} onChoose={(path) => setAddress(host + path)} />
      <ItemTile type="switchItem" title="显示 AppBar 标题" value={showTitle} onTap={setShowTitle} />
      <ItemTile type="switchItem" title="启用 JavaScript" value={javascriptEnable} onTap={setJavascriptEnable} />
      <Field caption="重定向 scheme（可选）" hint="如 tavrino" value={redirectScheme} onChange={setRedirectScheme} />
      <Field caption="重定向 host（可选）" hint="www.example.com" value={redirectHost} onChange={setRedirectHost} />
      <Button onClick={open}>跳转 H5 路由</Button>
    </ControlCard>
  )
}
