import { whenIdle } from '#/base/timing/whenIdle'
import { drawView } from './drawView'

/** The height of a long picture, which otherwise has three pixels for each one of the page. */
const mostPixels = 6000

/**
 * The picture of what shows on the page: `<div ref={picture.follow}>`. It is drawn as soon as the phone has nothing else to
 * do, since a share sheet opens only right after a tap, and anew when something in the view has changed.
 */
export class ViewPicture {
  #view: HTMLElement | undefined
  #drawing: Promise<Blob> | undefined

  readonly follow = (view: HTMLElement | null) => {
    if (!view) return
    const prepare = () => {
      this.#drawing = undefined
      whenIdle(() => this.#view && void this.draw().catch(() => {}))
    }
    const observer = new MutationObserver(prepare)
    observer.observe(view, { subtree: true, childList: true, characterData: true, attributes: true })
    this.#view = view
    prepare()
    return () => {
      observer.disconnect()
      this.#view = undefined
      this.#drawing = undefined
    }
  }

  /** As a PNG. Fails when the phone can't draw it, and may succeed the next time. */
  draw(): Promise<Blob> {
    this.#drawing ??= this.#start()
    return this.#drawing
  }

  async #start(): Promise<Blob> {
    try {
      if (!this.#view) throw new Error('The view is gone')
      return await drawView(this.#view, ViewPicture.getScale(this.#view.offsetHeight))
    } catch (exception) {
      this.#drawing = undefined
      throw exception
    }
  }

  static getScale(height: number): number {
    return Math.min(3, Math.max(1.5, mostPixels / height))
  }
}
