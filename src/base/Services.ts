// biome-ignore lint/suspicious/noExplicitAny: any constructor can name a service; `get` gives back its exact type
export type ServiceClass<Service> = abstract new (...parameters: any[]) => Service

/**
 * The long-lived objects of the app, one for each class, made when they are first asked for. `app/services.ts` says how;
 * a test adds small stand-ins of its own.
 */
export class Services {
  readonly #recipes = new Map<ServiceClass<unknown>, () => unknown>()
  readonly #made = new Map<ServiceClass<unknown>, unknown>()

  add<Service>(key: ServiceClass<Service>, make: () => Service): this {
    this.#recipes.set(key, make)
    return this
  }

  get<Service>(key: ServiceClass<Service>): Service {
    if (!this.#made.has(key)) {
      const make = this.#recipes.get(key)
      if (!make) throw new Error(`No service ${key.name}: add it in app/services.ts.`)
      this.#made.set(key, make())
    }
    return this.#made.get(key) as Service
  }
}
