#!/usr/bin/env bash
# Lets five players play a hundred days each, side by side. One of them may have an odd day; what most of them miss is the
# fault of the tables. $1 is the program.
set -u
pace=$(realpath "$1")
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT

for seed in 1 2 3 4 5; do
    "$pace" --seed $seed --days 100 --fights 2 > "$folder/$seed" || [ $? = 1 ] || echo "Player $seed broke off" >> "$folder/broken" &
done
wait
cd "$folder"
cat 1
grep -H -e '<-- off' [1-5] | sed 's/^/Player /'
! cat broken 2> /dev/null || exit 1

# A row's name takes 40 signs.
missed=$(grep -h -e '<-- off' [1-5] | cut -c1-40 | sort | uniq -c | awk '$1 > 2')
[ -z "$missed" ] || { printf 'Most players miss this:\n%s\n' "$missed"; exit 1; }
