/** A number that stands out before its unit, in the order of the unit's language. */
export const Amount = ({ value, unit }: { value: number | string; unit: string }) => (
  <bdi>
    <b>{value}</b>
    {` ${unit}`}
  </bdi>
)
