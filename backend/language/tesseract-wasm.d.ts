/** The package has types, but names them where TypeScript doesn't look. */
declare module 'tesseract-wasm' {
  interface Rect {
    left: number
    top: number
    bottom: number
  }
  // The model and the image stay in the reader between calls, so both have to be loaded before
  // text boxes are asked for.
  interface Reader {
    loadModel(model: Uint8Array): void
    loadImage(image: { data: Uint8ClampedArray; width: number; height: number }): void
    getTextBoxes(unit: 'word' | 'line'): { text: string; confidence: number; rect: Rect }[]
  }
  export function createOCREngine(options: { wasmBinary: Uint8Array }): Promise<Reader>
}
declare module 'tesseract-wasm/node' {
  // Its answer is what createOCREngine takes as wasmBinary.
  export function loadWasmBinary(): Promise<Uint8Array>
}
