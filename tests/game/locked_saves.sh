#!/usr/bin/env bash
# The player's saves can't be written, or belong to a game that is running already.
. "$(dirname "$0")/installations.sh"

# Nothing can be written: whoever wants to leave hears why and is asked once more.
mkdir -p "$work/phone/temp"
play phone <<'SCRIPT'
until confirmation_popup_panel
click confirmation_popup_panel/frame/buttons/confirmButton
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
