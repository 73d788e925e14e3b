#!/usr/bin/env bash
# Reads every #include "folder/…" and fails on one that points down the house: the linker does not see templates and
# inline code.
cd "$(dirname "$0")/.." || exit 1

grep -rnE --include='*.h' --include='*.cpp' '^[[:space:]]*#[[:space:]]*include[[:space:]]*"' src tests tools bench 2>/dev/null | awk '
function may(folder, uses,    list, i, n) {
    n = split(uses, list, " ")
    allowed[folder, folder] = 1
    for (i = 1; i <= n; ++i) {
        allowed[folder, list[i]] = 1
        for (other in folders) if ((list[i], other) in allowed) allowed[folder, other] = 1
    }
    folders[folder] = 1
}
BEGIN {
    may("core", "")
    may("events", "core")
    may("futures", "events")
    may("observable", "futures")
    may("engine", "events")
    may("host", "observable engine")
    may("ui", "host")
    may("online", "host")
    may("rules", "online")
    may("game", "ui rules")
    # Within the game: flow knows no other folder, shell knows flow alone, and boot is known to nobody.
    within["flow"] = "flow"
    within["shell"] = "flow shell"
}
{
    split($0, part, ":")
    split(part[1], place, "/")
    match($0, /"[^"]*"/)
    included = substr($0, RSTART + 1, RLENGTH - 2)
    target = included
    sub(/\/.*/, "", target)
    if (included ~ /^\.\.?\//) {
        print part[1] ":" part[2] ": paths start at src/, not at the file: " included
        bad = 1
    } else if ((place[2] in folders) && (target in folders) && !((place[2], target) in allowed)) {
        print part[1] ":" part[2] ": " place[2] " may not use " included
        bad = 1
    }
    split(included, aim, "/")
    if (part[1] ~ /^src\/game\/[a-z]+\// && aim[1] == "game" && aim[3] != "" &&
        ((aim[2] == "boot" && place[3] != "boot") || ((place[3] in within) && !index(" " within[place[3]] " ", " " aim[2] " ")))) {
        print part[1] ":" part[2] ": game/" place[3] " may not use " included
        bad = 1
    }
    ++read
}
END {
    if (!read) print "No includes found."
    exit bad || !read
}'
