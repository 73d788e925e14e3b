#!/usr/bin/env bash
# A player's tower follows them through the cloud: plays the game given as the first argument on one device, installed
# anew each time, with one folder as the backend.
set -euo pipefail
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

# play INSTALLATION [OPTIONS...]: one run of what standard input says.
play() {
  local data="$work/$1"
  cat >"$work/script"
  "$game" --headless --seed 1 --dt 0.1 --clock 2024-05-01T12:00 --data "$data" --backend "$work/cloud" --set device.id=phone --set tutorial=off --script "$work/script" \
    "${@:2}" >"$work/log" 2>&1 || { tail -40 "$work/log"; exit 1; }
}
cloud() { cat "$work"/cloud/*.json "$work"/cloud/files/*; }
game=$1

play first <<'SCRIPT'
state Battle
floors 2
dragon sproddle 2 7
wait 280
expect-log Save To Cloud Success
SCRIPT
before=$(cloud)

# Without a network the game starts all the same, and the new tower stays on the device.
play second --offline <<'SCRIPT'
state Battle
service online
wait 110
expect-log Local Save Completed
SCRIPT
[ "$before" == "$(cloud)" ] || { echo "An empty tower was saved over the player's"; exit 1; }

# At its next start the same installation asks; whoever decides later is asked again.
play second <<'SCRIPT'
until cloudSaveButton
wait 1
click confirm_overwrite_save_popup_panel/frame/cancelButton
wait 1
click confirmation_popup_panel/frame/buttons/confirmButton
state Battle
wait 100
SCRIPT
[ "$before" == "$(cloud)" ] || { echo "The cloud was not left alone while nothing is decided"; exit 1; }

play second --clock 2024-05-01T13:00 <<'SCRIPT'
until cloudSaveButton
wait 1
click cloudSaveButton
click confirm_overwrite_save_popup_panel/frame/confirmButton
until idle_cash_gain_panel
wait 2
click collectButton
state Battle
expect btn_lv_dragon/text Lv 7
wait 100
expect-log Save To Cloud Success
SCRIPT

# What was taken over has taken the new tower's place for good.
play second --offline --clock 2024-05-01T13:00 <<'SCRIPT'
state Battle
expect btn_lv_dragon/text Lv 7
SCRIPT
