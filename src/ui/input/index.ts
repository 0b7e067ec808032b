export { CharactersLeft } from './CharactersLeft'
export { Wheel } from './Wheel'
export { WordCountDisplay } from './WordCountDisplay'
export { RichWordCountTextField, WordCountTextField } from './WordCountTextField'
