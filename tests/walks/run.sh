#!/usr/bin/env bash
# run.sh PROGRAMS WALK.lua: plays a walk. Its first lines may say what it needs:
#   -- with OPTIONS      of the client; without a track it starts at the login, on a practice server of its own
#   -- server OPTIONS    of its practice server
#   -- after WALK        that one comes first, with the same accounts and data: this is the next start of the same player
set -euo pipefail
programs=$1 walk=$2
folder=$(mktemp -d)
export XDG_DATA_HOME=$folder/data XDG_CONFIG_HOME=$folder/config
trap 'kill ${server:-} 2>/dev/null || true; wait; rm -rf "$folder"' EXIT

# shellcheck disable=SC2046
"$programs/server/practice_server" --port 0 --data "$folder/accounts" $(sed -n 's/^-- server //p' "$walk") >"$folder/server.log" 2>&1 &
server=$!
until port=$(sed -n 's/^The login directory answers on .*:\([0-9]*\)$/\1/p' "$folder/server.log") && [ -n "$port" ]; do
    kill -0 $server
    sleep 0.05
done

play() {
    local before options
    before=$(sed -n 's/^-- after //p' "$1")
    options=$(sed -n 's/^-- with //p' "$1")
    [ -z "$before" ] || play "$(dirname "$1")/$before.lua"
    # shellcheck disable=SC2086
    "$programs/game/client" --headless --fast --player walker --server "$port" $options --run "$1"
}
play "$walk"
