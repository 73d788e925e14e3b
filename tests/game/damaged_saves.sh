#!/usr/bin/env bash
# The player's saves are damaged, can't be written, or belong to a game that is running already.
. "$(dirname "$0")/installations.sh"

play phone <<'SCRIPT'
state Battle
floors 2
dragon sproddle 2 7
wait 280
expect-log Save To Cloud Success
SCRIPT

# Neither save on the device can be read: the player hears of it and goes on with the one in the cloud.
for save in data backup; do echo "moth-eaten $save" >"$work/phone/$save"; done
play phone <<'SCRIPT'
until confirmation_popup_panel
expect confirmation_popup_panel/frame/message The game on this device
click confirmation_popup_panel/frame/buttons/confirmButton
until cloudSaveButton
wait 1
click cloudSaveButton
click confirm_overwrite_save_popup_panel/frame/confirmButton
state Battle
expect btn_lv_dragon/text Lv 7
SCRIPT
for save in data backup; do
  [ "$(cat "$work/phone/$save.unreadable")" == "moth-eaten $save" ] || fail "$save has gone"
done

# Nothing can be written: whoever wants to leave hears why and is asked once more.
rm -f "$work/phone/temp"
mkdir "$work/phone/temp"
play phone <<'SCRIPT'
state Battle
wait 1
key back
click yesButton
until confirmation_popup_panel
click confirmation_popup_panel/frame/buttons/confirmButton
wait 1
click yesButton
wait 5
expect btn_lv_dragon/text the game has ended long ago
SCRIPT

# A second game over the same saves doesn't start.
exec 8>"$work/phone/lock"
flock 8
if (play phone <<<"state Battle") >"$work/second"; then fail "Two games share their saves"; fi
grep -q "running already" "$work/second"
