/** For sheets with a long list or text: seven tenths of the screen, less the head of the sheet. */
export const tallSheetHeight = 'calc(70dvh - 36px)'
