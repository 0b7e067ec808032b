// Which drawing stands at which code point of the app's five icon fonts.
//
// The code points are fixed: src/ui/icon/IconFontRegistry.ts gives them their names, and several names may share one.
// A drawing is a list of layers, each of them either an icon of the set ("star", or "star/fill" for a weight other than
// regular) or a shape made by hand on the set's grid: 256 x 256, strokes 16 wide with round ends.

const STROKE = 16

/** A straight stroke with round ends. */
const line = (x1, y1, x2, y2, width = STROKE) => {
  const r = width / 2
  const length = Math.hypot(x2 - x1, y2 - y1)
  const [nx, ny] = [((y2 - y1) / length) * r, (-(x2 - x1) / length) * r]
  return {
    path: `M${x1 + nx},${y1 + ny}L${x2 + nx},${y2 + ny}A${r},${r},0,0,1,${x2 - nx},${y2 - ny}L${x1 - nx},${y1 - ny}A${r},${r},0,0,1,${x1 + nx},${y1 + ny}Z`,
  }
}

const circle = (cx, cy, r, sweep = 1) =>
  `M${cx - r},${cy}A${r},${r},0,1,${sweep},${cx + r},${cy}A${r},${r},0,1,${sweep},${cx - r},${cy}Z`

/** A stroked circle; `r` runs along the middle of the stroke. */
const ring = (cx, cy, r, width = STROKE) => ({
  path: circle(cx, cy, r + width / 2) + circle(cx, cy, r - width / 2, 0),
})

export const fonts = {
  IconFont: {
    57345: ['waveform'], // voice
    57370: ['book-open-text/fill'], // tabDictionary
    57371: ['book-open-text'], // tabDictionaryLight
    57372: ['cards-three/fill'], // tabGlossary
    57373: ['cards-three'], // tabGlossaryLight
    57374: ['graduation-cap/fill'], // tabStudy
    57375: ['graduation-cap'], // tabStudyLight
    57376: ['user-circle/fill'], // tabMine
    57377: ['user-circle'], // tabMineLight
  },
  IconFontMoor: {
    57345: ['lock'], // appLock
    57346: ['arrow-counter-clockwise'], // recovery
    57348: ['paper-plane-right/fill'], // chat_input_send
    57349: ['dots-three-circle'], // chatMenu
    57355: ['currency-circle-dollar'], // currency
    57356: ['dots-three-vertical/bold'], // more_vert
    57358: ['handshake'], // trade
    57359: ['keyboard'], // chat_input_keyboard
    57361: ['x-circle'], // error
    57364: ['chat-circle', line(128, 96, 128, 160), line(96, 128, 160, 128)], // chatAdd
    57365: ['tray-arrow-down'], // receive
    57366: ['minus-circle/fill'], // remove_fill
    57368: ['x-circle/fill'], // failed
    57371: ['warning-circle/fill'], // hintFill, iconMessageStatusError
    57376: ['warning/fill'], // dangerFill
    57377: ['check-circle/fill'], // succeeded
    57384: ['camera-slash'], // noScreenshot
    57386: ['file-minus'], // remove, and the documents and films of a conversation
    57388: ['plus-circle/fill'], // add_fill
    57391: ['address-book'], // addressBook
    57392: ['chat-circle-dots'], // chat
    57393: ['bell'], // notice
    57394: ['warning-circle'], // hint
    57396: ['warning'], // danger
    57397: ['trash'], // list_item_delete
    57399: ['copy'], // copy
    57402: ['caret-right'], // arrow_right
    57403: ['arrow-left'], // back
    57406: ['camera'], // chat_menu_item_camera
    57407: ['push-pin-slash'], // chat_action_sticky_cancel
    57408: ['plus-circle'], // add, chat_input_add
    57410: ['push-pin'], // chat_action_sticky
    57411: ['paper-plane-tilt'], // send
    57412: ['arrows-left-right'], // icon_switch
    57416: ['magnifying-glass'], // search
    57417: ['image'], // chat_menu_item_photo, iconPicture, iconPictureError
    57418: ['scroll'], // protocols
    57419: ['info'], // info
    57420: ['globe'], // language, website
    57421: ['qr-code'], // qrcode
    57422: ['scan'], // scan
    57423: ['share-network'], // icon_share
    57424: ['dots-three/bold'], // more_horiz
    57425: ['star'], // collect
    57426: ['arrows-clockwise'], // refresh
    57427: ['corners-out', line(72, 128, 184, 128)], // scan_home
    57428: ['broom'], // clear, web_tabs_clear
    57429: ['star/fill'], // collect_fill
    57432: ['hourglass-medium'], // processing
  },
  IconFontExtra: {
    58882: ['cloud', { path: 'M160,100L192,132L160,164L128,132Z' }], // cloud_aliyun
    58883: ['user/fill'], // iconUser
    58884: ['chats-circle'], // startChat
    58888: ['list-magnifying-glass'], // searchWord
    58896: ['trash-simple'], // delete
    58904: ['seal-check'], // markAsFamiliar
    58905: ['file-text'], // file
    58907: ['clock'], // datetime
    58908: ['squares-four'], // functions_more
    58909: ['pencil-simple'], // edit
    58913: ['flag'], // report
    58924: ['calendar-dots'], // groupByTime
    58928: ['clock-counter-clockwise'], // history
    58938: ['thumbs-up'], // iconPraise
    58940: ['fingerprint'], // lockWithFingerprint
    58958: ['share-fat'], // share
    58971: ['lock-key'], // lockWithPassword
    58979: ['article'], // articleCount
    58980: ['warning-octagon'], // warn
    58994: ['lightbulb'], // articleKnowledge
    59000: ['dots-six-vertical/bold'], // drag_handle_rounded
    59012: ['check-square/fill'], // checkboxChecked
    59015: ['cloud', ring(160, 132, 22)], // cloud_baidu
    59065: ['list-bullets'], // groupByList
    59079: ['flag-checkered'], // finish
    59103: ['headphones'], // beside how often an article was heard
    59124: ['list-checks'], // checklist
    59178: ['square'], // checkboxUnchecked
    59184: ['equals'], // drag_handle
    59266: ['seal-check/fill'], // word_learning_done
    59268: ['list'], // homeStudyMenu
    59303: ['play-circle'], // startLearning
    60854: ['scan-smiley'], // lockWithFaceID
  },
  IconFontHalde: {
    59017: ['speaker-high'], // unmute
    59331: ['microphone'], // record
    59528: ['user-sound'], // speak
    61850: ['speaker-slash'], // mute
  },
  IconFontCS: {
    58958: ['speaker-none'], // iconAudio1
    58959: ['speaker-high'], // iconAudio3
    58960: ['speaker-low'], // iconAudio2
  },
}
