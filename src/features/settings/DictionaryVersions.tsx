import { useEffect, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { Databases } from '#/data/databases/Databases'
import { DictDownloadService } from '#/model/dictionary/DictDownloadService'
import { Spinner } from '#/ui/loading'
import { GroupPanel, GroupView, ItemTile } from '#/ui/panel'

/** For developers: which files of the dictionary are installed. A tap looks for newer ones. */
export function DictionaryVersions() {
  const { tables } = useService(Databases)
  const download = useService(DictDownloadService)
  const status = useStore(download, (state) => state.status)
  const [info, setInfo] = useState({ search: [] as number[], word: [] as number[] })

  // biome-ignore lint/correctness/useExhaustiveDependencies: the numbers change with each download
  useEffect(() => {
    const { dictSearchDB, dictWordDB } = tables
    const read = async () => {
      // Counting comes first: it waits until the files are installed.
      const counts = await Promise.all([dictSearchDB.wordTable.getTotalCount(), dictWordDB.dictTable.getTotalCount()])
      const versions = await Promise.all([dictSearchDB.getVersion(), dictWordDB.getVersion()])
      setInfo({ search: [versions[0], counts[0]], word: [versions[1], counts[1]] })
    }
    read().catch(() => {}) // in use by another tab
  }, [tables, status])

  const describe = ([version, count]: readonly number[]) => `${version ?? null}, count:${count ?? null} `
  return (
    <GroupView>
      <GroupPanel padding={0}>
        <ItemTile
          title="DBVersionInfo"
          subtitle={`SearchDBVersion:${describe(info.search)}\nWordDBVersion:${describe(info.word)}`}
          trailing={status === 'downloading' ? <Spinner size={16} /> : undefined}
          onTap={() => download.startDownload()}
        />
      </GroupPanel>
    </GroupView>
  )
}
