/** What was done with the learner's collections, or with what they hold. */
export interface CollectionEvent {
  readonly step:
    | 'bookChosen'
    | 'bookCreated'
    | 'bookRenamed'
    | 'bookDeleted'
    | 'itemsRead'
    | 'itemAdded'
    | 'itemRemoved'
    | 'listAdded'
    | 'listRemoved'
    | 'listMoved'
    | 'itemsForgotten'
  /** "refused": there was nothing to change. "failed": the change couldn't be kept. */
  readonly result: 'done' | 'partlyDone' | 'refused' | 'failed'
  readonly itemCount?: number
}
