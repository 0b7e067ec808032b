insert into storage.buckets (id, name, public) values ('app-configs', 'app-configs', false);
create policy "signed-in learners read the app's configurations" on storage.objects for select to authenticated
  using (bucket_id = 'app-configs');
