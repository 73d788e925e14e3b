#!/usr/bin/env bash
# The tables of levels, prices and draws are what tools/tables.py writes: a change by hand would be lost with its next run.
set -eu
cd "$(dirname "$0")/.."
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
python3 tools/tables.py "$folder"
for table in "$folder"/*; do
    diff "$table" "content/tables/${table##*/}"
done
