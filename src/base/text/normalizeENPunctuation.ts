const plain: Record<string, string> = { '‘': "'", '’': "'", '“': '"', '”': '"', '…': '...', '—': '--', '–': '-' }

/** Writes typographic punctuation, which phones like to type, with the marks of a plain keyboard. */
export const normalizeENPunctuation = (text: string) => text.replace(/[‘’“”…—–]/g, (mark) => plain[mark] ?? mark)
