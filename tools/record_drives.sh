#!/usr/bin/env bash
# Drives anew what the content keeps as recorded drives: the newbie race, the standard ghost of each track and the ghosts of
# stages. Needed when cars drive differently or a track has changed; the build must be up to date. A seed gives the same drive
# every time.
set -euo pipefail
cd "$(dirname "$0")/.."
content=$PWD/content/bundles
mkdir -p "$content/pvptrain"
XDG_DATA_HOME=$(mktemp -d)
export XDG_DATA_HOME
trap 'rm -rf "$XDG_DATA_HOME"' EXIT

drive() { # scene file options...
    build/release/game/client --headless --fast --auto --race "$1" --record "$2" --seed 1 "${@:3}" 2>/dev/null
}

drive Race_Ring01 "$content/scenes/race_ring01/NewbieDrive.txt" --car 10009 --laps 1
for scene in Race_Ring01 Race_Cape02; do
    drive "$scene" "$content/pvptrain/${scene,,}_standardGhostRecord.txt" --car 10001
done
drive Race_Cape02 "$content/scenes/race_cape02/OldRival.txt" --car 26001
