import { Store } from '#/base/Store'

/** Decides which letters stay hidden until they are typed. It tells its listeners when the answers change. */
export abstract class TypingHideStrategy<State extends object = object> extends Store<State> {
  abstract shouldHideCharacter(character: string, index: number, text: string): boolean
  /** Whether any letters are hidden at all. */
  abstract readonly isHidingActive: boolean
  /** Whether a long press shows them. */
  abstract readonly longPressHintEnabled: boolean
}
