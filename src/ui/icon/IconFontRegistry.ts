/** The glyphs of the app's own icon fonts, by the names that the icon showcase lists. Some names share a glyph. */
const codePoints = {
  IconFont: {
    tabDictionary: 0xe01a,
    tabDictionaryLight: 0xe01b,
    tabGlossary: 0xe01c,
    tabGlossaryLight: 0xe01d,
    tabMine: 0xe020,
    tabMineLight: 0xe021,
    tabStudy: 0xe01e,
    tabStudyLight: 0xe01f,
    voice: 0xe001,
  },
  IconFontMoor: {
    add: 0xe040,
    add_fill: 0xe02c,
    addressBook: 0xe02f,
    appLock: 0xe001,
    arrow_right: 0xe03a,
    back: 0xe03b,
    chat: 0xe030,
    chatAdd: 0xe014,
    chatMenu: 0xe005,
    chat_action_sticky: 0xe042,
    chat_action_sticky_cancel: 0xe03f,
    chat_input_add: 0xe040,
    chat_input_keyboard: 0xe00f,
    chat_input_send: 0xe004,
    chat_menu_item_camera: 0xe03e,
    chat_menu_item_photo: 0xe049,
    clear: 0xe054,
    collect: 0xe051,
    collect_fill: 0xe055,
    copy: 0xe037,
    currency: 0xe00b,
    danger: 0xe034,
    dangerFill: 0xe020,
    error: 0xe011,
    failed: 0xe018,
    hint: 0xe032,
    hintFill: 0xe01b,
    iconDocument: 0xe02a,
    iconDocumentDownload: 0xe02a,
    iconIMMenuItemQuickReply: 0xe02a,
    iconMessageStatusError: 0xe01b,
    iconPicture: 0xe049,
    iconPictureError: 0xe049,
    iconVideo: 0xe02a,
    iconVideoError: 0xe02a,
    iconVideoPlay: 0xe02a,
    icon_share: 0xe04f,
    icon_switch: 0xe044,
    info: 0xe04b,
    language: 0xe04c,
    list_item_delete: 0xe035,
    more_horiz: 0xe050,
    more_vert: 0xe00c,
    noScreenshot: 0xe028,
    notice: 0xe031,
    processing: 0xe058,
    protocols: 0xe04a,
    qrcode: 0xe04d,
    receive: 0xe015,
    recovery: 0xe002,
    refresh: 0xe052,
    remove: 0xe02a,
    remove_fill: 0xe016,
    scan: 0xe04e,
    scan_home: 0xe053,
    search: 0xe048,
    send: 0xe043,
    succeeded: 0xe021,
    trade: 0xe00e,
    web_tabs_clear: 0xe054,
    website: 0xe04c,
  },
  IconFontExtra: {
    articleCount: 0xe663,
    articleKnowledge: 0xe672,
    checkboxChecked: 0xe684,
    checkboxUnchecked: 0xe72a,
    checklist: 0xe6f4,
    cloud_aliyun: 0xe602,
    cloud_baidu: 0xe687,
    datetime: 0xe61b,
    delete: 0xe610,
    drag_handle: 0xe730,
    drag_handle_rounded: 0xe678,
    edit: 0xe61d,
    file: 0xe619,
    finish: 0xe6c7,
    functions_more: 0xe61c,
    groupByList: 0xe6b9,
    groupByTime: 0xe62c,
    history: 0xe630,
    homeStudyMenu: 0xe784,
    iconPraise: 0xe63a,
    iconUser: 0xe603,
    lockWithFaceID: 0xedb6,
    lockWithFingerprint: 0xe63c,
    lockWithPassword: 0xe65b,
    markAsFamiliar: 0xe618,
    report: 0xe621,
    searchWord: 0xe608,
    share: 0xe64e,
    startChat: 0xe604,
    startLearning: 0xe7a7,
    warn: 0xe664,
    word_learning_done: 0xe782,
  },
  IconFontHalde: {
    mute: 0xf19a,
    record: 0xe7c3,
    speak: 0xe888,
    unmute: 0xe689,
  },
  IconFontCS: {
    iconAudio1: 0xe64e,
    iconAudio2: 0xe650,
    iconAudio3: 0xe64f,
  },
} as const

/**
 * `as const` keeps every family and name as a literal, so the types below follow the table by
 * themselves.
 */
type CodePoints = typeof codePoints

/**
 * `Icon` uses it as the CSS font family, and the test as the name of the WOFF2 file, so a renamed
 * key has to be renamed there too.
 */
export type IconFamily = keyof CodePoints
/**
 * Takes the names of each family on its own and then joins them. `keyof CodePoints[IconFamily]`
 * would leave just the names that all families have in common, which is none.
 */
export type IconName = { [Family in IconFamily]: keyof CodePoints[Family] }[IconFamily]

/**
 * A code point means nothing without its family: 0xe001 is `voice` in IconFont but `appLock` in
 * IconFontMoor.
 */
export interface IconGlyph {
  readonly family: IconFamily
  /**
   * Those in the table lie in Unicode's Private Use Area, so another font has no agreed sign for
   * them.
   */
  readonly codePoint: number
}

/**
 * Flattens the table into pairs: `voice` becomes ['voice', { family: 'IconFont', codePoint: 0xe001
 * }]. A name may occur in one family only, because in `glyphs` and in the map a later entry would
 * replace an earlier one. The cast is needed since `Object.entries` gives names back as plain
 * strings.
 */
const entries = Object.entries(codePoints).flatMap(([family, names]) =>
  Object.entries(names).map(([name, codePoint]) => [name, { family, codePoint }] as [IconName, IconGlyph]),
)

/** Every named glyph as a constant: `glyphs.search`. */
export const glyphs = Object.fromEntries(entries) as Readonly<Record<IconName, IconGlyph>>

/** Headphones, beside how often an article was heard; the registry doesn't list it. */
export const headphonesGlyph: IconGlyph = { family: 'IconFontExtra', codePoint: 0xe6df }

/**
 * For listing them all; a glyph whose name is known is read from `glyphs`.
 */
export const IconFontRegistry = {
  /** A new map of all named glyphs, in plain character order of the names. */
  getAllIcons(): Map<IconName, IconGlyph> {
    // `<` compares character codes, whatever the locale: capitals come before the underscore, and
    // that before small letters, so `chatMenu` precedes `chat_action_sticky`. It needs no case for
    // equal names, as there are none. `toSorted` copies, so `entries` keeps the order of the
    // table.
    return new Map(entries.toSorted(([a], [b]) => (a < b ? -1 : 1)))
  },
}
