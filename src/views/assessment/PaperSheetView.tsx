/*
 * Lays out a word test for printing, from a sheet that is already complete: title, date and the QR
 * code of the grading link in the table's head, a row for each question, and a last row with the
 * answers. Questions and answers are numbered from the same array, so number 3 is the same word in
 * both.
 */
import type { PaperSheet } from '#/model/assessment/PaperAssessment'
import CommonStyle from '#/ui/controls/common.module.css'
import { QrCode } from '#/ui/qrcode'
import styles from './PaperSheetView.module.css'

/** Paper speaks Chinese, whatever the interface does. */
const texts = {
  title: '单词默写考核',
  date: '日期：',
  instruction: '根据释义默写英文单词。批改后扫描二维码录入错词。',
  answers: '答案页（请与试卷分开）',
}

/** A test on paper: the meanings to write the words for, then a page with the answers. */
export function PaperSheetView({ sheet: { session, gradingLink, questions } }: { sheet: PaperSheet }) {
  // One table holds everything because browsers can repeat a `thead` on each printed page. The
  // word is the React key in both lists, so it may occur just once in a sheet. A question without
  // a clue shows a dash and keeps its number.
  return (
    <table className={styles.sheet} lang="zh-CN">
      {/* It comes again on every page. */}
      <thead>
        <tr>
          <td colSpan={3}>
            <header className={styles.header}>
              <div>
                <h1>{texts.title}</h1>
                <p>{texts.date + session.assessmentDate}</p>
              </div>
              <QrCode text={gradingLink} label={gradingLink} className={styles.code} />
            </header>
            <p className={styles.instruction}>{texts.instruction}</p>
          </td>
        </tr>
      </thead>
      <tbody>
        {questions.map(({ word, clue }, index) => (
          <tr key={word} className={styles.question}>
            <td className={styles.number}>{`${index + 1}.`}</td>
            <td className={styles.clue}>
              <span className={CommonStyle.clamped}>{clue || '—'}</span>
            </td>
            <td className={styles.blank}>
              <span />
            </td>
          </tr>
        ))}
        <tr className={styles.answers}>
          <td colSpan={3}>
            <h2>{texts.answers}</h2>
            <ol>
              {questions.map(({ word }, index) => (
                <li key={word} lang="en">{`${index + 1}. ${word}`}</li>
              ))}
            </ol>
          </td>
        </tr>
      </tbody>
    </table>
  )
}
