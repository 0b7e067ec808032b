type FormValue = string | number | boolean | null | undefined

/** The fields of a query or a form: undefined leaves a field out, null sends it empty, a list sends it several times. */
export type FormFields = Readonly<Record<string, FormValue | readonly FormValue[]>>

/** The fields as one text, the way they travel in an address or a form. The signature covers this very text. */
export function formText(fields: FormFields): string {
  const entries = Object.entries(fields).flatMap(([key, value]) =>
    [value]
      .flat()
      .filter((one) => one !== undefined)
      .map((one) => [key, String(one ?? '')]),
  )
  return new URLSearchParams(entries).toString().replaceAll('*', '%2A').replaceAll('%7E', '~')
}
