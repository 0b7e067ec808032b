import { useState } from 'react'
import { VideoPlayerUI } from './VideoPlayerUI'

export const specimens = {
  VideoPlayerUI: () => {
    const [film, setFilm] = useState<File>()
    return (
      <>
        <input type="file" accept="video/*" aria-label="Film" onChange={(event) => setFilm(event.target.files?.[0])} />
        <div style={{ blockSize: 220 }}>
          <VideoPlayerUI source={film} title={film?.name} onBack={() => setFilm(undefined)} />
        </div>
      </>
    )
  },
}
