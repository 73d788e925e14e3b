#!/usr/bin/env bash
# A player's tower follows them through the cloud, on one device on which the game is installed anew.
. "$(dirname "$0")/installations.sh"

play first --set device.id=phone <<'SCRIPT'
state Battle
floors 2
dragon sproddle 2 7
wait 280
expect-log Save To Cloud Success
SCRIPT
before=$(cloud)

# Without a network the game starts all the same, and the new tower stays on the device. When there is one, the game asks,
# and again after an absence.
play second --set device.id=phone --offline <<'SCRIPT'
state Battle
service online
wait 95
until cloudSaveButton
expect-log Local Save Completed
away 600
wait 3
until cloudSaveButton
SCRIPT
[ "$before" == "$(cloud)" ] || fail "An empty tower was saved over the player's"

# At its next start the same installation asks; whoever closes the game then or decides later is asked again.
device=$(cat "$work/second/data")
play second --set device.id=phone <<'SCRIPT'
until cloudSaveButton
quit
SCRIPT
[ "$before$device" == "$(cloud)$(cat "$work/second/data")" ] || fail "A question without an answer changed a save"

play second --set device.id=phone <<'SCRIPT'
until cloudSaveButton
wait 1
click confirm_overwrite_save_popup_panel/frame/cancelButton
wait 1
click confirmation_popup_panel/frame/buttons/confirmButton
state Battle
wait 100
SCRIPT
[ "$before" == "$(cloud)" ] || fail "The cloud was not left alone while nothing is decided"

play second --set device.id=phone --clock 2024-05-01T13:00 <<'SCRIPT'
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
play second --set device.id=phone --offline --clock 2024-05-01T13:00 <<'SCRIPT'
state Battle
expect btn_lv_dragon/text Lv 7
SCRIPT

# When no save of the device can be read, nothing is written before the player has decided: for the cloud's, which may
# have to wait for a network, or to begin anew. Either way they are kept.
ruin() { for save in data backup; do echo "rubbish" >"$work/second/$save"; done; }
kept() {
  for save in data backup; do grep -q rubbish "$work/second/$save$1" || fail "An unreadable save is gone"; done
  rm -f "$work"/second/*.unreadable
}
ruin
play second --set device.id=phone --offline <<'SCRIPT'
until confirmation_popup_panel
quit
SCRIPT
kept ""
play second --set device.id=phone --offline <<'SCRIPT'
until confirmation_popup_panel
expect confirmation_popup_panel/frame/message Your saved game can’t be read. Begin a new one? The old one is kept.
wait 45
service online
wait 95
click confirmation_popup_panel/frame/cancelButton
wait 2
click confirmation_popup_panel/frame/buttons/confirmButton
until btn_lv_dragon
expect btn_lv_dragon/text Lv 7
SCRIPT
kept .unreadable
ruin
play second --set device.id=phone --offline <<'SCRIPT'
until confirmation_popup_panel
click confirmation_popup_panel/frame/buttons/confirmButton
until Locked/board/button_newshaft_soft
SCRIPT
kept .unreadable
