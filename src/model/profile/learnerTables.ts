import type { Services } from '#/base/Services'
import { Databases } from '#/data/databases/Databases'
import type { TablesOfLearner } from '#/data/databases/user/UserDB'
import { later, type Remote } from '#/platform/remote'
import { Learner } from './Learner'

/** The tables on this phone of whoever uses the app at the moment of the question. */
export const learnerTables = ({ get }: Services): Remote<TablesOfLearner> =>
  later(() => get(Databases).tables.userDB.of[get(Learner).state.owner] as Remote<TablesOfLearner>)
