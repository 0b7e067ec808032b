create table public.user_voice_tones (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  key text not null,
  display_name text not null,
  gender text,
  audio_url text not null,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index on public.user_voice_tones (user_id);
call private.give_to_learners('public.user_voice_tones');
