-- Each message says by now whether it was sent.
alter table api.push_state drop column last_id;
