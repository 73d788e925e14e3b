#!/usr/bin/env bash
# Plays the gallery twice with one seed: logs and pictures must be the same to the last byte. $1 is the playground.
set -eu
cd "$(dirname "$0")/.."
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
for run in first second; do
    mkdir "$folder/$run"
    sed "s#shot build/#shot $folder/#" tests/playground/gallery.txt > "$folder/script.txt"
    "$1" --headless --scene gallery --seed 7 --clock 2024-05-01T12:00 --data "$folder/data" --script "$folder/script.txt" 2> /dev/null
    mv "$folder"/*.png "$folder/data/log.txt" "$folder/$run"
    rm -rf "$folder/data"
done
diff -r "$folder/first" "$folder/second"
