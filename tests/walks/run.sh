#!/usr/bin/env bash
# run.sh PROGRAMS WALK.lua [OPTIONS]: plays a walk, with more options of the client: --language en. Its first lines may say what
# it needs:
#   -- with OPTIONS        of the client; without a track it starts at the login, on a practice server of its own
#   -- server OPTIONS      of its practice server, also for the walk that comes after it
#   -- after WALK          that one comes first, with the same accounts and data: this is the next start of the same player
#                           "known_player" has a name and a car
#   -- account s/A/B/      what happened to his account since then, as a change of its file
#   -- guided              a new player begins with the newbie race; without this line he has driven it, and knows the menus
#   -- beside WALK         another player takes that one at the same time, on the same server; what they tell must agree
#   -- in real time        instead of as fast as the machine can: for races against others
#   -- publisher ACCOUNT   logs in with the publisher's account, as game/start/LocalPublisher.h describes it
set -euo pipefail
programs=$1 walk=$2 more=("${@:3}")
folder=$(mktemp -d)
export XDG_DATA_HOME=$folder/data XDG_CONFIG_HOME=$folder/config
# A client's managers and scripts live to its very end; leaks are looked for in the other tests.
export ASAN_OPTIONS=detect_leaks=0
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$folder"' EXIT

wish() { sed -n "s/^-- $2 //p" "$1"; }

options=--skip-guides part=$walk
while [ -n "$part" ]; do
    ! grep -q "^-- guided$" "$part" || options=${options/--skip-guides/}
    options+=" $(wish "$part" server)"
    before=$(wish "$part" after)
    part=${before:+$(dirname "$walk")/$before.lua}
done
serve() {
    : >"$folder/server.log"
    # shellcheck disable=SC2086
    "$programs/server/practice_server" --port 0 --data "$folder/accounts" $options >"$folder/server.log" 2>&1 &
    server=$!
    until port=$(sed -n 's/^The login directory answers on .*:\([0-9]*\)$/\1/p' "$folder/server.log") && [ -n "$port" ]; do
        kill -0 $server
        sleep 0.05
    done
}
serve

publisher=$(wish "$walk" publisher)
if [ -n "$publisher" ]; then
    export PUBLISHER_ACCOUNT=$folder/publisher.json
    (umask 077 && echo "$publisher" >"$PUBLISHER_ACCOUNT")
fi

play() { # WALK PLAYER
    local before speed=--fast
    before=$(wish "$1" after)
    if [ -n "$before" ]; then
        play "$(dirname "$1")/$before.lua" "$2"
        change=$(wish "$1" account)
        if [ -n "$change" ]; then
            kill $server
            tail --pid="$server" -f /dev/null  # it isn't always this shell's own, as `wait` would want
            sed -i "$change" "$folder"/accounts/*.json
            serve
            trap 'kill $server; wait $server' EXIT  # a pipe's part of this script parts from what it started by itself
        fi
    fi
    ! grep -q "^-- in real time$" "$1" || speed=
    # shellcheck disable=SC2046,SC2086
    "$programs/game/client" --headless $speed --player "$2" --server "$port" $(wish "$1" with) "${more[@]}" --run "$1"
}

other=$(wish "$walk" beside)
if [ -n "$other" ]; then
    play "$(dirname "$walk")/$other.lua" "$other" >"$folder/other" &
    companion=$!
fi
play "$walk" walker | tee "$folder/walker"
if [ -n "$other" ]; then
    wait $companion
    diff <(grep '^[1-6]  ' "$folder/walker") <(grep '^[1-6]  ' "$folder/other") >&2
fi

if [ -n "$publisher" ]; then
    token=$(sed 's/.*"token": *"\([^"]*\)".*/\1/' <<<"$publisher")
    if grep -rl "$token" "$folder" --exclude publisher.json; then
        echo "these hold the token in the clear" >&2
        exit 1
    fi
fi
