#!/usr/bin/env bash
# Takes a picture of every screen in each language named, and puts those of a language on one sheet: LANGUAGE.png in the
# folder where it is called. Needs ImageMagick. tools/screens.sh en de ar ja
set -eu
here=$PWD
cd "$(dirname "$0")/.."
. tools/setup.sh
root=$PWD

command -v montage >/dev/null || fail "This needs montage, a part of ImageMagick: apt-get install imagemagick"
build release hoardkeep
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
for language in "${@:-en}"; do
    say "$language"
    "$root/build/release/hoardkeep" --headless --language "$language" --seed 1 --clock 2024-05-01T12:00 \
        --set service.mode=Development --set cheats=none --set tutorial=off --data "$folder/data" \
        --script "$root/tests/game/long/all_screens.txt" 2> log.txt || fail "$(tail -5 log.txt)"
    montage $(ls -tr ./*.png) -tile 10x -geometry 360x+4+4 "$here/$language.png"
    rm -rf data ./*.png
done
