/** Android leaves a socket open that was closed while it was still connecting. */
export function closeSocket(socket: WebSocket): void {
  socket.onopen = () => socket.close();
  socket.close();
}
