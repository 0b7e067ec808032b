import { type ComponentType, useState } from 'react'
import { BackIconPanel, BasePage } from '#/ui/page'
import styles from './ComponentsPage.module.css'

/** Every folder of ui/, and some of views/, tell of their components in a file of this name. */
const folders = import.meta.glob<{ specimens: Record<string, ComponentType> }>('/src/{ui,views}/*/*pecimens.tsx', {
  eager: true,
})

/** All shared components with their states, for those who build pages. Only the development server has it. */
export function ComponentsPage() {
  const [search, setSearch] = useState('')
  return (
    <BasePage title="Components" leading={<BackIconPanel />}>
      <input
        className={styles.search}
        type="search"
        placeholder="Search"
        aria-label="Search"
        value={search}
        onChange={(event) => setSearch(event.target.value)}
      />
      {Object.entries(folders).map(([path, { specimens }]) =>
        Object.entries(specimens)
          .filter(([name]) => name.toLowerCase().includes(search.toLowerCase()))
          .map(([name, Specimen]) => (
            <section key={path + name} className={styles.specimen} aria-label={name}>
              <h2>{`${name} · ${path.split('/').at(-2)}`}</h2>
              <Specimen />
            </section>
          )),
      )}
    </BasePage>
  )
}
