#!/usr/bin/env bash
# Runs the unit tests and plays all journeys of a build, several at a time, and counts them.
# One process a journey: each is a game of its own, with its own data.
build=$1
results=$(mktemp -d)
trap 'rm -rf "$results"' EXIT

if "$build/unit_tests" --gtest_brief=1 >"$results/unit.log" 2>&1; then unit=0; else unit=1; fi
unit_passed=$(sed -n 's/^\[  PASSED  \] \([0-9]*\) tests\?\.$/\1/p' "$results/unit.log")
unit_failed=$(sed -n 's/^ *\([0-9]*\) FAILED TESTS\?$/\1/p' "$results/unit.log")
[ $unit = 0 ] || { cat "$results/unit.log"; [ -n "$unit_failed" ] || unit_failed=1; }

play_one() {
	local name
	name=$(basename "$2" .txt)
	if timeout 900 "$1/kelvarin" --pictures "pictures/$name" --journey "$2" >"$3/$name.log" 2>&1; then
		touch "$3/$name.passed"
	else
		touch "$3/$name.failed"
		tail -n 40 "$3/$name.log"
	fi
}
export -f play_one
find tests/journeys -name '*.txt' 2>/dev/null | sort | xargs -r -P 4 -I{} bash -c 'play_one "$@"' _ "$build" {} "$results"

journeys_passed=$(find "$results" -name '*.passed' | wc -l)
journeys_failed=$(find "$results" -name '*.failed' | wc -l)
passed=$((${unit_passed:-0} + journeys_passed))
failed=$((${unit_failed:-0} + journeys_failed))
echo "Unit tests: ${unit_passed:-0} passed. Journeys: $journeys_passed passed."
echo "$passed passed, $failed failed"
[ $failed = 0 ] && [ $passed -gt 0 ]
