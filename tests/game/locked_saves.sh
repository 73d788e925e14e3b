#!/usr/bin/env bash
# The player's saves take long, can't be written, or belong to a game that is running already.
. "$(dirname "$0")/installations.sh"

# Whoever thinks better of leaving while the game is still being saved stays.
play phone <<SCRIPT
state Battle
service delay 5
key back
click yesButton
until loading_popup_panel
key back
click noButton
wait 20
shot $work/stayed.png
SCRIPT
[ -f "$work/stayed.png" ] || fail "The game closed though the player had stayed"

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

# A second game over the same saves doesn't start. In a window it says why, in the player's language.
exec 8>"$work/phone/lock"
flock 8
if (play phone <<<"state Battle") >"$work/second"; then fail "Two games share their saves"; fi
grep -q "running already" "$work/second"
cat >"$work/script" <<'SCRIPT'
state Initialization
until confirmation_popup_panel
wait 1
expect confirmation_popup_panel/frame/message Hoardkeep ist schon offen, in einem anderen Fenster.
click confirmation_popup_panel/frame/buttons/confirmButton
wait 5
expect btn_lv_dragon/text the game has ended long ago
SCRIPT
saves=$(ls -l --time-style=full-iso "$work/phone")
if SDL_VIDEODRIVER=dummy SDL_AUDIODRIVER=dummy "$game" --data "$work/phone" --language de --script "$work/script" \
  >"$work/log" 2>&1; then fail "A second game has played on"; fi
if grep "$work/script:" "$work/log"; then exit 1; fi
[ "$saves" == "$(ls -l --time-style=full-iso "$work/phone")" ] || fail "The second game wrote over the first one's saves"
