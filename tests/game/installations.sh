# For scripts that play the game given as the first argument on several devices, with one folder as the backend.
set -euo pipefail
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
game=$1

fail() { echo "$1"; exit 1; }

# play INSTALLATION [OPTIONS...]: one run of what standard input says.
play() {
  cat >"$work/script"
  "$game" --headless --seed 1 --dt 0.1 --clock 2024-05-01T12:00 --set service.mode=Development --set cheats=none \
    --set tutorial=off --data "$work/$1" --backend "$work/cloud" --set "device.id=$1" --script "$work/script" "${@:2}" >"$work/log" 2>&1 ||
    { tail -40 "$work/log"; exit 1; }
}

cloud() { cat "$work"/cloud/*.json "$work"/cloud/files/*; }
