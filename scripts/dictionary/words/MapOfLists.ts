/** A map from a key to everything that was added under it. */
export class MapOfLists<Key, Value> extends Map<Key, Value[]> {
  add(key: Key, value: Value) {
    const list = this.get(key)
    if (list) list.push(value)
    else this.set(key, [value])
  }
}
