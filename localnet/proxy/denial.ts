/** A proxy's own "no": its message is a word that clients know. Nodes refuse with numbers. */
export class Denial extends Error {}
