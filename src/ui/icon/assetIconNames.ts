/** The pictures in public/assets/images/icons/, without their ".png". */
export const assetIconNames = [
  'ic_back_color',
  'ic_content_add',
  'ic_glossary_player_color',
  'ic_glossary_player_list_color',
  'ic_glossary_player_next_color',
  'ic_glossary_player_pause_color',
  'ic_glossary_player_play_color',
  'ic_glossary_player_pre_color',
  'ic_glossary_player_timer_color',
  'ic_glossary_set_color',
  'ic_more',
  'ic_search',
  'ic_study_learning_ai',
  'ic_study_learning_auto_scroll',
  'ic_study_learning_follow',
  'ic_study_learning_intensive',
  'ic_study_learning_set',
  'ic_study_learning_set_light',
  'ic_tab_dictionary',
  'ic_tab_glossary',
  'ic_tab_sentences',
  'ic_voice_play_color',
  'icon',
] as const

/**
 * The union of exactly these names, which `as const` keeps from widening to `string`. `AssetIcon`
 * builds the picture's path from one, so a misspelt name fails the type check rather than pointing
 * to a file that isn't there.
 */
export type AssetIconName = (typeof assetIconNames)[number]
