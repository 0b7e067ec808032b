// biome-ignore lint/suspicious/noExplicitAny: any constructor can name a service; `get` gives back its exact type
type AnyClass<Service> = abstract new (...parameters: any[]) => Service

export type ServiceClass<Service> = AnyClass<Service> & {
  /** What the object is made of: `static make = ({ get }: Services) => new WordHistory(get(Preferences))`. */
  readonly make?: (services: Services) => unknown
}

/**
 * The long-lived objects of the app, one for each class, made when they are first asked for. A class says itself how, in its
 * `make`, so that its code arrives with the page that needs it. `app/services.ts` makes those that can't, because they are
 * abstract or need something from a room that they may not enter; a test adds small stand-ins of its own.
 */
export class Services {
  readonly #recipes = new Map<ServiceClass<unknown>, () => unknown>()
  readonly #made = new Map<ServiceClass<unknown>, unknown>()

  add<Service>(key: ServiceClass<Service>, make: () => Service): this {
    this.#recipes.set(key, make)
    return this
  }

  readonly get = <Service>(key: ServiceClass<Service>): Service => {
    if (!this.#made.has(key)) {
      const make = this.#recipes.get(key) ?? key.make
      if (!make) throw new Error(`No service ${key.name}: give it a static "make", or add it in app/services.ts.`)
      this.#made.set(key, make(this))
    }
    return this.#made.get(key) as Service
  }
}
