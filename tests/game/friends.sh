#!/usr/bin/env bash
# A friend who follows an invitation makes the eggs of whoever has sent it pay more.
. "$(dirname "$0")/installations.sh"

play anna <<'SCRIPT'
state Battle
floors 1
wait 1
click btn_floorDetail
wait 0.5
expect figures/reward/value 100
SCRIPT
anna=$(grep -o '"PlayFabId":"[^"]*"' "$work/cloud/accounts.json" | cut -d'"' -f4)

play ben --set "referrer=$anna" <<'SCRIPT'
state Battle
wait 1
SCRIPT

play anna <<'SCRIPT'
state Battle
wait 1
click btn_floorDetail
wait 0.5
expect figures/reward/value 105
key back
wait 0.5
click referralButton
wait 1
expect percentage +5%
wait 100
SCRIPT

# It goes with her to a new phone.
play new --set device.id=anna <<'SCRIPT'
until cloudSaveButton
wait 1
click cloudSaveButton
click confirm_overwrite_save_popup_panel/frame/confirmButton
state Battle
wait 1
click btn_floorDetail
wait 0.5
expect figures/reward/value 105
SCRIPT
