import { createTransport } from 'nodemailer'

export interface Letter {
  readonly to: string
  readonly subject: string
  readonly text: string
}

export interface MailServer {
  /** Such as "smtps://name:password@smtp.example.com". */
  readonly url: string
  /** Whom learners see as the sender. */
  readonly from: string
}

/** How the server reaches learners. Without a mail server it writes its letters into its log. */
export class Mail {
  readonly #transport

  constructor(
    private readonly server: MailServer | undefined,
    private readonly print: (letter: Letter) => unknown = ({ to, subject, text }) =>
      console.log(`E-mail to ${to}: ${subject}\n${text}`),
  ) {
    this.#transport = server && createTransport(server.url)
  }

  /** Fails when the mail server doesn't take it. */
  async send(letter: Letter): Promise<void> {
    if (this.#transport) await this.#transport.sendMail({ from: this.server?.from, ...letter })
    else this.print(letter)
  }
}
