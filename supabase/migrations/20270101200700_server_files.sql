-- What the API server keeps here, where several of them share their files. Nobody else gets in.
insert into storage.buckets (id, name, public) values ('server-files', 'server-files', false);
