create table public.user_settings (
  user_id uuid primary key default auth.uid() references auth.users on delete cascade,
  study_settings jsonb,
  typing_settings jsonb
);
call private.give_to_learners('public.user_settings');
