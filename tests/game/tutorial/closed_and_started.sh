#!/usr/bin/env bash
# A new player follows the guide, but closes the game at each of the first steps and starts it again: plays the game given
# as the first argument in one folder, run after run.
set -euo pipefail
game=$1
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

# play SAVES [OPTIONS...]: one run of what standard input says. It ends like a phone's: minimised first.
play() {
  { cat; echo "away 1"; } >"$work/script"
  "$game" --headless --seed 1 --dt 0.05 --clock 2024-05-01T12:00 --set cheats=none --data "$work/$1" --script "$work/script" "${@:2}" \
    >"$work/log" 2>&1 || { cat "$work/script"; tail -40 "$work/log"; exit 1; }
}

# What he taps, and where the game goes on when he closes it instead.
steps='lines/firstLine                lines/firstLine
lines/secondLine                      lines/firstLine
T1_UnlockFirstFloor/target            lines/firstLine
T2_GachaIcon/target                   T2_GachaIcon/target
T3_RollFreeGacha/target               T3_RollFreeGacha/target
portrait_popup_panel/greeting         T4_GoBackToMainScreen/target
T4_GoBackToMainScreen/target          T4_GoBackToMainScreen/target
T5_ClickTower/target                  T5_ClickTower/target
T5A_ClickPortrait/target              T5_ClickTower/target
T5B_BackToTowerSelection/target       T5_ClickTower/target
T6_AttachTower/target                 T5_ClickTower/target
UpgradeInterval_Floor/target          UpgradeInterval_Floor/target
T7A_GoToUpgradePanel/target           UpgradeInterval_Floor/target
T7B_UpgradeTower/target               UpgradeInterval_Floor/target
End/endButton                         bottom/buttons/overview'

# way FIRST LAST: from one of the steps to another.
way() {
  local on=
  while read -r step _; do
    [ "$step" != "$1" ] || on=yes
    [ "$on" ] || continue
    [ "$step" != T7A_GoToUpgradePanel/target ] || echo 'wait 25'  # until there is enough money
    printf '%s\n' "until $step" 'wait 0.5'
    [ "$step" != T3_RollFreeGacha/target ] || echo 'expect gacha_panel/controls/GachaTicket 1'  # one only, however often
    [ "$step" != "$2" ] || return 0
    echo "click $step"
  done <<<"$steps"
}

first=lines/firstLine
while read -r last next; do
  way "$first" "$last" | play new
  first=$next
done <<<"$steps"
play new <<<"until $first"

# Whoever has played without a guide needs none.
play old --set tutorial=off <<'SCRIPT'
state Battle
floors 1
SCRIPT
play old <<'SCRIPT'
until bottom/buttons/overview
SCRIPT
