/** Hands a file on as it comes, and tells after each piece how many bytes there have been. */
export function countBytes(onPiece: (received: number) => void) {
  let received = 0
  return new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(piece, controller) {
      received += piece.length
      onPiece(received)
      controller.enqueue(piece)
    },
  })
}
