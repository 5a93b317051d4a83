/** Mailboxes for tests and measurements, in the form of `host/core/mail/mailboxFile.ts`. */

const mira = 'Mira <mira@post.example>';
const tomas = 'Tomas <tomas@post.example>';

/** Two accounts, and one conversation for each thing that a screen can meet. The messages of "t_hut" are "m_hut_1" and on. */
export const smallMailbox = {
  v: 1,
  accounts: [
    { id: 'acc_home', label: 'Home', address: 'ines@home.example', displayName: 'Ines', hue: 150 },
    { id: 'acc_work', label: 'Work', address: 'ines@work.example', displayName: 'Ines at work', hue: 260 },
  ],
  threads: [
    {
      key: 't_hut',
      subject: 'The hut',
      labels: ['Friends'],
      messages: [
        { from: mira, when: '3h', text: 'Who brings the cake?' },
        { to: [mira], when: '2h', text: 'You do.\n\nMira wrote:\n> Who brings the cake?' },
        {
          from: mira,
          cc: [tomas],
          when: '5m',
          unread: true,
          text: 'Here is the list.',
          files: [{ name: 'list.txt', text: 'cake' }],
        },
      ],
    },
    {
      key: 't_news',
      subject: 'Seeds of the month',
      messages: [
        {
          from: 'Seed shop <news@seeds.example>',
          when: '10m',
          unread: true,
          text: 'Sow beans now.',
          html: '<table width="600"><tr><td><img data-orvu-src="https://seeds.example/beans.png" alt="Beans"><p>Sow <a href="https://seeds.example/beans">beans</a> now.</p></td></tr></table>',
          listUnsubscribe: '<https://seeds.example/leave>',
        },
      ],
    },
    {
      key: 't_labels',
      account: 'acc_work',
      subject: 'Label texts',
      messages: [{ from: 'Greta <greta@work.example>', when: '20m', starred: true, text: 'When are they ready?' }],
    },
    {
      key: 't_missing',
      subject: 'The ladder',
      messages: [{ from: tomas, when: '30m', body: 'none', text: 'I have it.' }],
    },
    {
      key: 't_bill',
      subject: 'Water bill',
      folder: 'Old Bills',
      messages: [{ from: tomas, when: '9d', text: 'Paid.' }],
    },
    {
      key: 't_spam',
      subject: 'You have won',
      folder: 'Spam',
      messages: [{ from: 'x@win.example', when: '2d', text: 'Cake!' }],
    },
  ],
  drafts: [
    { key: 'd_note', to: [tomas], subject: 'My drill', text: 'May I have it back?', when: '1h' },
    {
      key: 'd_asked',
      account: 'acc_work',
      replyTo: 'm_labels_1',
      text: 'On Friday.',
      when: '15m',
      origin: 'helper',
      state: 'asked',
    },
  ],
  activity: [{ actor: 'helper', when: '1h', verb: 'star', target: 't_bill' }],
  arrivals: [{ key: 't_arrived', subject: 'Just in', messages: [{ from: mira, unread: true, text: 'Hello.' }] }],
  newAccountThreads: [{ subject: 'Welcome', messages: [{ from: 'team@post.example', unread: true, text: 'Hello.' }] }],
  restorableAddress: 'ines@old.example',
};

/** That many conversations in the inbox, "t_1" the newest, and nothing else. */
export function largeMailbox(count: number) {
  const threads = Array.from({ length: count }, (_, index) => ({
    key: `t_${index + 1}`,
    subject: `Conversation ${index + 1}`,
    messages: [
      {
        from: `Person ${index % 500} <person${index % 500}@post.example>`,
        when: `${index * 7 + 1}m`,
        unread: index % 5 === 0,
        text: `The words of message ${index + 1}, enough of them to fill the line of a list.`,
      },
    ],
  }));
  return { v: 1, accounts: smallMailbox.accounts, threads };
}
