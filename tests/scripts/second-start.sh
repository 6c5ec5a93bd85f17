#!/usr/bin/env bash
# Two starts on a message bus of their own: the first runs second-start.script, the second brings it a link
# and ends. `kelvara_run` gives them folders.
#     dbus-run-session -- tests/scripts/second-start.sh build/release
set -euo pipefail
build=$1
export XDG_DATA_HOME=$KELVARA2_DATA XDG_CONFIG_HOME=$KELVARA2_CONFIG XDG_CACHE_HOME=$KELVARA2_CACHE
# A voice that finds no sound card would stay for ever.
export SPEECHD_ADDRESS=unix_socket:/nowhere
mkdir -p "$KELVARA2_DATA"
calls=$KELVARA2_DATA/calls.txt
"$build/desktop_test_services" </dev/null >"$calls" &
"$build/kelvara2" --display offscreen --set DesktopServices=1 --script tests/scripts/second-start.script &
first=$!
until grep -q ShowItems "$calls"; do
    kill -0 $first
    sleep 0.1
done
# What people start has no such variables. If it had to run by itself, it would run for ever.
env -u KELVARA2_DATA -u KELVARA2_CONFIG -u KELVARA2_CACHE \
    timeout 60 "$build/kelvara2" --link='kelvara2://select/typeID=2&objectID=6'
wait $first
grep -q "Notify.*Somebody is looking at Saturn" "$calls"
