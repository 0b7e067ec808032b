declare module 'sa-sdk-javascript/sensorsdata.es6.min.js' {
  export { default } from 'sa-sdk-javascript/sensorsdata.min'
}
