/*
 * Draws the results of the three kinds of test: one after the other against side by side, all
 * three modes for one size, and the whole matrix. The views hold no state; each takes finished
 * results as props and leaves the figures to the helpers in results. They share the outcome sign,
 * the mode cards and the failure line. Colours travel to the stylesheet as data-colour attributes,
 * so the code here picks a name and not a shade.
 */
import { formatFileSize } from '#/base/fileSizes'
import { LineIcon, signs } from '#/ui/icon'
import {
  type AutoTestResult,
  bestConfiguration,
  type CompareTestResult,
  chunkCountOf,
  type FullCompareTestResult,
  failureOf,
  fastestModeName,
  gainOf,
  hasPassed,
  labelOf,
  type Measured,
  modeNames,
  modes,
  recommendation,
  seconds,
  throughputOf,
} from './results'
import styles from './TestResults.module.css'

/**
 * These names end up in data-colour, so a new one needs a matching rule in the stylesheet to have
 * an effect.
 */
type Colour = 'blue' | 'orange' | 'purple' | 'green' | 'red' | 'grey'

/**
 * Without as const the values would widen to string and no longer fit the colour that ModeCard
 * asks for.
 */
const modeColours = { direct: 'blue', sequential: 'orange', concurrent: 'purple' } as const

const risingTrend = 'M4 17l6-6 4 4 6-8M15 7h5v5'
const flatTrend = 'M4 12h16M15 7l5 5-5 5'

/** Whether it worked. */
export const Outcome = ({ isSuccess }: { isSuccess: boolean }) => (
  <span
    className={styles.outcome}
    data-success={isSuccess || undefined}
    role="img"
    aria-label={isSuccess ? '成功' : '失败'}
  >
    <LineIcon path={isSuccess ? 'M5 12.5l4.5 4.5L19 7.5' : signs.cross} size={16} strokeWidth={2.5} />
  </span>
)

/**
 * Hides itself for undefined alone: an empty message would still print the word for error, with
 * nothing after it.
 */
const Failure = ({ message }: { message?: string }) =>
  message === undefined ? null : <p className={styles.failure}>错误: {message}</p>

/**
 * Shows the time of a failed measurement too, so the sign before it must be read along with the
 * number.
 */
function ModeCard({ title, measured, colour }: { title: string; measured: Measured; colour: Colour }) {
  return (
    <div className={styles.card} data-colour={colour}>
      <h4>{title}</h4>
      <p>
        <Outcome isSuccess={measured.isSuccess} /> <strong>{seconds(measured.timeMs)}</strong>
      </p>
    </div>
  )
}

/**
 * The gain decides colour, advice and arrow together. Both limits are exclusive: 30 gives orange
 * with the rising arrow, and 10 gives grey with the flat one. A negative gain ends in grey as
 * well.
 */
export function CompareTestResultView({ result }: { result: CompareTestResult }) {
  // Compared unrounded and rounded only for display, so 10.04 is shown as 10.0% and still counts
  // as more than 10.
  const gain = gainOf(result.sequential, result.concurrent)
  const [colour, advice]: [Colour, string] =
    gain > 30
      ? ['green', '建议：启用并行上传，效果显著']
      : gain > 10
        ? ['orange', '建议：可选启用并行上传']
        : ['grey', '建议：保持串行上传，简单可靠']
  return (
    <section className={styles.result} aria-label="串行 vs 并行">
      <h3>测试结果:</h3>
      <p>
        文件大小: {formatFileSize(result.fileSize)} ({chunkCountOf(result)} 个分片)
      </p>
      <div className={styles.cards}>
        <ModeCard title="串行模式" measured={result.sequential} colour="blue" />
        <ModeCard title="并行模式" measured={result.concurrent} colour="purple" />
      </div>
      <div className={styles.banner} data-colour={colour}>
        <LineIcon path={gain > 10 ? risingTrend : flatTrend} />
        <div>
          <strong>性能提升: {gain.toFixed(1)}%</strong>
          <p>{advice}</p>
        </div>
      </div>
      <Failure message={result.errorMessage} />
    </section>
  )
}

/**
 * Cards follow the order of modeNames, and a mode's name is also its key in the result, in modes
 * and in modeColours. A new mode therefore needs an entry in all of them.
 */
export function FullCompareTestResultView({ result }: { result: FullCompareTestResult }) {
  return (
    <section className={styles.result} aria-label="三种模式">
      <h3>
        测试结果 ({formatFileSize(result.fileSize)} 文件, {formatFileSize(result.chunkSize)} 分片,{' '}
        {chunkCountOf(result)} 个分片):
      </h3>
      <div className={styles.cards}>
        {modeNames.map((mode) => (
          <ModeCard key={mode} title={modes[mode].name} measured={result[mode]} colour={modeColours[mode]} />
        ))}
      </div>
      <div className={styles.banner} data-colour="green">
        <Trophy />
        <div>
          <strong>最快模式: {fastestModeName(result)}</strong>
          <p>{recommendation(result)}</p>
        </div>
      </div>
      <Failure message={result.errorMessage} />
    </section>
  )
}

/**
 * Works on a list of any length, so it can also show a run that is still going on. An empty list
 * gives 0 passed, 0 failed and 0.0 minutes, in green, because 0 equals 0.
 */
export function AutoTestResultsView({ results }: { results: readonly AutoTestResult[] }) {
  const passed = results.filter(hasPassed).length
  // Sums the milliseconds before dividing, so rounding comes once, at display: 90,000 and 60,000
  // together make 2.5 minutes.
  const minutes = results.reduce((sum, { durationMs }) => sum + durationMs, 0) / 60_000
  // Undefined when the results offer no configuration to recommend; the banner is then left out.
  const best = bestConfiguration(results)
  return (
    <section className={styles.result} aria-label="自动化测试结果">
      <h3>测试结果 ({results.length} 组配置):</h3>
      <ul>
        {results.map((result) => (
          <AutoTestRow key={labelOf(result.compareResult)} result={result} />
        ))}
      </ul>
      <dl className={styles.summary} data-colour={passed === results.length ? 'green' : 'red'}>
        <Figure caption="通过" value={String(passed)} colour="green" />
        <Figure caption="失败" value={String(results.length - passed)} colour="red" />
        <Figure caption="分钟" value={minutes.toFixed(1)} colour="blue" />
      </dl>
      {best && (
        <div className={styles.banner} data-colour="orange">
          <Trophy />
          <div>
            <strong>最佳配置推荐</strong>
            <p>
              文件: {formatFileSize(best.fileSize)}, 分片: {formatFileSize(best.chunkSize)}
            </p>
            <p>
              并行耗时: {seconds(best.concurrent.timeMs)}, 吞吐量: {formatFileSize(throughputOf(best))}/s
            </p>
          </div>
        </div>
      )}
    </section>
  )
}

/**
 * The chips are coloured by outcome, not by mode as the cards are: blue for a mode that worked,
 * red for one that did not. The failure line is left out for an empty text as well as for a
 * missing one. The caller uses the label as the key, so two results of one list must not share a
 * label.
 */
function AutoTestRow({ result }: { result: AutoTestResult }) {
  const { compareResult, durationMs } = result
  const failure = failureOf(result)
  return (
    <li className={styles.row}>
      <p>
        <Outcome isSuccess={hasPassed(result)} />
        <span>{labelOf(compareResult)}</span>
        <small>{seconds(durationMs)}</small>
      </p>
      <p className={styles.chips}>
        {modeNames.map((mode) => (
          <span key={mode} data-colour={compareResult[mode].isSuccess ? 'blue' : 'red'}>
            {modes[mode].shortName}: {seconds(compareResult[mode].timeMs)}
          </span>
        ))}
        <span data-colour="green">最快: {fastestModeName(compareResult)}</span>
      </p>
      {failure && <p className={styles.failure}>{failure}</p>}
    </li>
  )
}

/**
 * A div around dt and dd is allowed inside dl and keeps a caption and its value together as one
 * cell.
 */
const Figure = ({ caption, value, colour }: { caption: string; value: string; colour: Colour }) => (
  <div>
    <dt>{caption}</dt>
    <dd data-colour={colour}>{value}</dd>
  </div>
)

/**
 * Used by both banners that name a winner, which keeps their drawing the same.
 */
const Trophy = () => (
  <span className={styles.trophy}>
    <LineIcon path="M8 4h8v5a4 4 0 0 1-8 0zM8 5H4.5c0 3 1 4.5 3.5 4.5M16 5h3.5c0 3-1 4.5-3.5 4.5M12 13v4M8.5 20h7M10 20c0-2 .5-3 2-3s2 1 2 3" />
  </span>
)
