import { useCallback, useEffect, useState } from 'react'
import { logHandle } from '#/base/log'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { readAsset } from '#/platform/readAsset'
import CommonStyle from '#/ui/controls/common.module.css'
import { StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Sheets } from '#/ui/sheet'
import styles from './ThirdPartyLibrariesPage.module.css'
import { tallSheetHeight } from './tallSheetHeight'

interface PackageInfo {
  readonly name: string
  readonly description: string
  readonly homepage: string
  readonly license: string
}

/** Thanks everyone whose work is in the app: `npm run credits` gathers them. */
export function ThirdPartyLibrariesPage() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const [status, setStatus] = useState<'loading' | 'ready' | 'failed'>('loading')
  const [packages, setPackages] = useState<readonly PackageInfo[]>([])

  const load = useCallback(async () => {
    setStatus('loading')
    try {
      setPackages(JSON.parse(await readAsset('data/packages.json')).dependencies)
      setStatus('ready')
    } catch (exception) {
      logHandle(exception, 'The acknowledgements could not be read')
      setStatus('failed')
    }
  }, [])
  useEffect(() => void load(), [load])

  const showPackageDetails = (info: PackageInfo) =>
    sheets.showCustomModalBottomSheet(
      <article className={styles.details} dir="ltr">
        <h2>{info.name}</h2>
        <a href={info.homepage} target="_blank" rel="noreferrer">
          {info.homepage}
        </a>
        <p>{info.description}</p>
        <p className={styles.license}>{info.license}</p>
      </article>,
      { label: info.name, fixedHeight: tallSheetHeight },
    )

  return (
    <BasePage title={sprintf('Acknowledgements')} leading={<BackIconPanel />}>
      <StatusView status={status} onRetry={load}>
        <ul className={styles.list} dir="ltr">
          {packages.map((info) => (
            <li key={info.name}>
              <button
                type="button"
                className={`${CommonStyle.pressable} ${styles.row}`}
                onClick={() => showPackageDetails(info)}
              >
                <strong>{info.name}</strong>
                <span className={CommonStyle.messageTextStyle}>{info.description}</span>
              </button>
            </li>
          ))}
        </ul>
      </StatusView>
    </BasePage>
  )
}
