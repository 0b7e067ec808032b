import { useEffect, useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { readAsset } from '#/platform/readAsset'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Sheets } from '#/ui/sheet'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './ThirdPartyLibrariesPage.module.css'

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
  const [packages, setPackages] = useState<readonly PackageInfo[]>([])

  useEffect(() => {
    const load = async () => setPackages(JSON.parse(await readAsset('data/packages.json')).dependencies ?? [])
    void load()
  }, [])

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
      { label: info.name, fixedHeight: 'calc(70dvh - 36px)' },
    )

  return (
    <BasePage title={sprintf('Acknowledgements')} leading={<BackIconPanel />}>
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
    </BasePage>
  )
}
