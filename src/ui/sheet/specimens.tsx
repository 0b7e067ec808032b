/*
 * Small components that try out the option list on its own and three ways of opening a sheet. The
 * first draws the list in place and keeps the choice in its own state; the others take `Sheets`
 * from the services and open a sheet when their button is clicked. Of these, the picker alone
 * awaits the answer and keeps it; the other two drop theirs.
 */
import { useState } from 'react'
import { useService } from '#/base/react'
import { Button } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { OptionsList } from './OptionsList'
import { Sheets } from './Sheets'

const orders = [
  { value: 'time', title: 'By time', subtitle: 'The newest word first', icon: <Icon name="datetime" size={20} /> },
  { value: 'letters', title: 'By letters', icon: <Icon name="groupByList" size={20} /> },
  { value: 'random', title: 'Shuffled', icon: <Icon name="icon_switch" size={20} /> },
]

export const specimens = {
  OptionsList: () => {
    const [order, setOrder] = useState('letters')
    return <OptionsList options={orders} selected={order} onSelect={setOrder} />
  },

  'Options picker': () => {
    const sheets = useService(Sheets)
    const [order, setOrder] = useState('time')
    // A dismissed sheet answers undefined, and `?? order` then keeps the present choice: with
    // 'time' set, picking "Shuffled" gives 'random', while dismissing leaves 'time'.
    const pick = async () =>
      setOrder((await sheets.showOptionsPicker({ title: 'Order', options: orders, selected: order })) ?? order)
    return <Button onClick={pick}>{order}</Button>
  },

  'List of options': () => {
    const sheets = useService(Sheets)
    const options = [
      { value: 'new', label: 'Newest first', icon: <Icon name="datetime" size={16} /> },
      { value: 'old', label: 'Oldest first', icon: <Icon name="history" size={16} /> },
    ]
    // The mark stays on 'new' at every opening, since the choice isn't stored.
    const open = () => sheets.showListOptionsBottomSheet({ label: 'Order', options, selected: 'new' })
    return <Button onClick={open}>{'Open'}</Button>
  },

  'Sheet with a long content': () => {
    const sheets = useService(Sheets)
    const rows = Array.from({ length: 40 }, (_, row) => ({ value: row, title: `Row ${row}` }))
    const open = () =>
      sheets.showCustomModalBottomSheet<number>((sheet) => <OptionsList options={rows} onSelect={sheet.close} />, {
        title: 'Playlist',
        showCloseAction: true,
        showSplitDivider: true,
      })
    return <Button onClick={open}>{'Open'}</Button>
  },
}
