/** Tells the compiler of the classes that a style sheet defines; `scripts/check.ts` looks whether they exist. */
declare module '*.module.css' {
  const classes: Readonly<Record<string, string>>
  export default classes
}
