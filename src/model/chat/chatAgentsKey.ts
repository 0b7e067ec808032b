/** There since the learner has first looked for the coach. */
export const chatAgentsKey = 'chatAgents'
