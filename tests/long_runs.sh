#!/usr/bin/env bash
# Plays each long run of the game twice with one seed: the logs, with the balance in them, must be the same to the last
# coin, and the pictures to the last pixel. What NAME.again says is played after a new start of the program. Then a hand
# without a plan plays for a while, and somebody who often plays on elsewhere. $1 is the game, beside which its other
# programs lie.
set -eu
game=$(realpath "$1")
tests=$(realpath "$(dirname "$0")")
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT

# play SCRIPT CLOCK LOG: one run of the game in the saves of the one before.
play() {
    "$game" --headless --seed 1 --clock "$2" --set service.mode=Development --set cheats=none --set tutorial=off \
        --data "$folder/data" --script "$1" 2> /dev/null || {
        tail -5 "$folder/data/log.txt"
        exit 1
    }
    mv "$folder/data/log.txt" "$3"
}

for script in "$tests"/game/long/*.txt "$tests/game/bounty_fights.txt"; do
    name=$(basename "$script" .txt)
    echo "$name"
    for run in first second; do
        mkdir -p "$folder/$run"
        cd "$folder/$run"
        play "$script" 2024-05-01T12:00 "$name.txt"
        again=${script%.txt}.again
        [ ! -f "$again" ] || play "$again" 2024-05-01T13:00 "$name.again.txt"
        rm -rf "$folder/data"
    done
done
diff -r "$folder/first" "$folder/second"
for seed in 1 2 3; do "$tests/monkey.py" "$(dirname "$game")/monkey" --seed $seed --minutes 10; done
for seed in 1 2 3 4; do "$tests/monkey.py" "$(dirname "$game")/monkey" --seed $seed --travels 3; done
