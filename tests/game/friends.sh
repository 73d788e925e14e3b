#!/usr/bin/env bash
# A friend who follows an invitation makes the eggs of whoever has sent it pay more.
. "$(dirname "$0")/installations.sh"

play anna <<'SCRIPT'
state Battle
SCRIPT
anna=$(grep -o '"PlayFabId":"[^"]*"' "$work/cloud/accounts.json" | cut -d'"' -f4)

play ben --set "referrer=$anna" <<'SCRIPT'
state Battle
wait 1
SCRIPT

play anna <<'SCRIPT'
state Battle
click referralButton
wait 1
expect percentage +5%
SCRIPT
