#!/usr/bin/env bash
# run.sh PROGRAMS WALK.lua: plays a walk. Its first lines may say what it needs:
#   -- with OPTIONS        of the client; without a track it starts at the login, on a practice server of its own
#   -- after WALK            that one comes first, with the same accounts and data: this is the next start of the same player
#   -- publisher ACCOUNT    logs in with the publisher's account, as game/start/LocalPublisher.h describes it
set -euo pipefail
programs=$1 walk=$2
folder=$(mktemp -d)
export XDG_DATA_HOME=$folder/data XDG_CONFIG_HOME=$folder/config
trap 'kill ${server:-} 2>/dev/null || true; wait; rm -rf "$folder"' EXIT

"$programs/server/practice_server" --port 0 --data "$folder/accounts" >"$folder/server.log" 2>&1 &
server=$!
until port=$(sed -n 's/^The login directory answers on .*:\([0-9]*\)$/\1/p' "$folder/server.log") && [ -n "$port" ]; do
    kill -0 $server
    sleep 0.05
done

if publisher=$(sed -n 's/^-- publisher //p' "$walk") && [ -n "$publisher" ]; then
    export PUBLISHER_ACCOUNT=$folder/publisher.json
    (umask 077 && echo "$publisher" >"$PUBLISHER_ACCOUNT")
fi

play() {
    local before options
    before=$(sed -n 's/^-- after //p' "$1")
    options=$(sed -n 's/^-- with //p' "$1")
    [ -z "$before" ] || play "$(dirname "$1")/$before.lua"
    # shellcheck disable=SC2086
    "$programs/game/client" --headless --fast --player walker --server "$port" $options --run "$1"
}
play "$walk"
if [ -n "$publisher" ]; then
    token=$(sed 's/.*"token": *"\([^"]*\)".*/\1/' <<<"$publisher")
    if grep -rl "$token" "$folder" --exclude publisher.json; then
        echo "these hold the token in the clear" >&2
        exit 1
    fi
fi
