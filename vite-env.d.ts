/** Tells the compiler of the classes that a style sheet defines; `scripts/check.ts` looks whether they exist. */
declare module '*.module.css' {
  const classes: Readonly<Record<string, string>>
  // biome-ignore lint/style/noDefaultExport: that is how Vite gives them
  export default classes
}
