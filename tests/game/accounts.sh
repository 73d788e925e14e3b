#!/usr/bin/env bash
# A player signs in at a platform on two devices, and decides which of the two towers lives on.
. "$(dirname "$0")/installations.sh"

# The way to the platforms in the settings, as whoever is named.
sign_in() { printf '%s\n' "service signin $1" 'click optionsButton' 'wait 1' 'drag option_panel/frame/view 0 900' 'wait 1' 'click platformList/platform[0]'; }
# The account of a device, and that of whoever signs in.
account_of() { grep -F "\"$1\"" "$work/cloud/accounts.json" | grep -o '"PlayFabId":"[^"]*"'; }

play phone <<SCRIPT
state Battle
floors 2
dragon sproddle 2 7
wait 1
$(sign_in Anna)
until confirmation_popup_panel
click confirmButton
wait 1
expect-log Leaving
click saveToCloudButton
wait 6
expect-log Save To Cloud Success
SCRIPT
phone=$(account_of phone)
[ "$phone" == "$(account_of Anna)" ] || fail "The platform does not belong to the account"

# Whoever wants neither keeps both.
play tablet <<SCRIPT
state Battle
$(sign_in Anna)
until cloudSaveButton
wait 1
click confirm_overwrite_save_popup_panel/frame/cancelButton
wait 1
click confirmation_popup_panel/frame/buttons/confirmButton
wait 1
state UI_Options
SCRIPT
[ "$phone" != "$(account_of tablet)" ] || fail "Nobody has chosen the other account"

play tablet <<SCRIPT
state Battle
$(sign_in Anna)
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
[ "$phone" == "$(account_of tablet)" ] || fail "The device still belongs to the account that was left"

# The phone has stayed in the account, and asks whether to go on from there.
play phone <<SCRIPT
until cloudSaveButton
SCRIPT
