create table public.user_settings (
  user_id uuid primary key default auth.uid() references auth.users on delete cascade,
  study_settings jsonb,
  typing_settings jsonb
);
call private.give_to_learners('public.user_settings');

-- The voices that a learner has cloned.
create table public.user_voice_tones (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  key text not null,
  display_name text not null,
  gender text,
  audio_url text not null,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  primary key (user_id, id)
);
call private.give_to_learners('public.user_voice_tones');

insert into storage.buckets (id, name, public) values ('app-configs', 'app-configs', false);
create policy "signed-in learners read the app's configurations" on storage.objects for select to authenticated
  using (bucket_id = 'app-configs');
