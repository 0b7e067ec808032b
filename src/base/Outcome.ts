/** An answer that the caller has to look at: ordinary refusals are values, only bugs throw. */
export type Outcome<Value, Refusal = string> =
  { readonly ok: true; readonly value: Value } | { readonly ok: false; readonly error: Refusal }

export const success = <Value>(value: Value) => ({ ok: true, value }) as const
export const refusal = <Refusal>(error: Refusal) => ({ ok: false, error }) as const
