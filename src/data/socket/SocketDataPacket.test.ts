/*
 * Checks how a frame from the socket is read: fields that are absent or unreadable become null, a
 * body of 0 stays 0, and a frame that is no JSON object gives undefined.
 */
import { expect, test } from 'vitest'
import { readSocketDataPacket } from './SocketDataPacket'

const empty = { requestId: null, type: null, token: null, timestamp: null, dataBody: null }

test.each([
  ['{"requestId":12,"timestamp":"34","dataBody":0}', { ...empty, requestId: '12', timestamp: 34, dataBody: 0 }],
  ['{"type":null,"timestamp":"soon"}', empty],
  ['[]', undefined],
  ['hello', undefined],
  [new ArrayBuffer(2), undefined],
])('reads %j', (frame, packet) => {
  expect(readSocketDataPacket(frame)).toEqual(packet)
})
