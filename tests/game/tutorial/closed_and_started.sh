#!/usr/bin/env bash
# A new player closes the game at each of the first steps and starts it again: plays the game given as the first argument
# in one folder, run after run.
set -euo pipefail
game=$1
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

# play SAVES [OPTIONS...]: one run of what standard input says. It ends like a phone's: minimised first.
play() {
  { cat; echo "away 1"; } >"$work/script"
  "$game" --headless --seed 1 --dt 0.05 --clock 2024-05-01T12:00 --set cheats=none --data "$work/$1" --script "$work/script" "${@:2}" \
    >"$work/log" 2>&1 || { tail -40 "$work/log"; exit 1; }
}

play new <<'SCRIPT'
until dialogBox/bubble
click A1_IntroMovie/sky
SCRIPT
play new <<'SCRIPT'
until dialogBox/bubble
click A1_IntroMovie/sky
wait 0.2
click A1_IntroMovie/sky
click T1_UnlockFirstFloor/target
until T2_GachaIcon/target
SCRIPT
play new <<'SCRIPT'
until T2_GachaIcon/target
wait 0.5
click T2_GachaIcon/target
until T3_RollFreeGacha/target
SCRIPT
play new <<'SCRIPT'
until T3_RollFreeGacha/target
wait 0.1
expect gacha_panel/controls/GachaTicket 1
click T3_RollFreeGacha/target
wait 1
SCRIPT
play new <<'SCRIPT'
until T4_GoBackToMainScreen/target
wait 0.5
click T4_GoBackToMainScreen/target
click T5_ClickTower/target
until T5A_ClickPortrait/target
SCRIPT
play new <<'SCRIPT'
until T5_ClickTower/target
wait 0.5
click T5_ClickTower/target
until T5A_ClickPortrait/target
wait 0.5
click T5A_ClickPortrait/target
until T5B_BackToTowerSelection/target
wait 0.5
click T5B_BackToTowerSelection/target
until T6_AttachTower/target
SCRIPT
play new <<'SCRIPT'
until T5_ClickTower/target
wait 0.5
click T5_ClickTower/target
until T5A_ClickPortrait/target
wait 0.5
click T5A_ClickPortrait/target
until T5B_BackToTowerSelection/target
wait 0.5
click T5B_BackToTowerSelection/target
until T6_AttachTower/target
wait 0.5
click T6_AttachTower/target
until UpgradeInterval_Floor/target
SCRIPT
play new <<'SCRIPT'
until UpgradeInterval_Floor/target
wait 25
click T7A_GoToUpgradePanel/target
until T7B_UpgradeTower/target
SCRIPT
play new <<'SCRIPT'
until UpgradeInterval_Floor/target
wait 15
click T7A_GoToUpgradePanel/target
until T7B_UpgradeTower/target
wait 0.5
click T7B_UpgradeTower/target
until End/endButton
SCRIPT
play new <<'SCRIPT'
state Battle
until bottom/buttons/overview
SCRIPT

# Whoever has played without a guide needs none.
play old --set tutorial=off <<'SCRIPT'
state Battle
floors 1
SCRIPT
play old <<'SCRIPT'
state Battle
until bottom/buttons/overview
SCRIPT
