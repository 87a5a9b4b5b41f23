#!/usr/bin/env bash
# Runs the unit tests and plays all journeys of a build, as many at a time as there are processors, and counts them.
# One process a journey: each is a game of its own, with its own data. The unit tests are dealt out to a few processes.
build=$1
export results=$(mktemp -d) build GTEST_TOTAL_SHARDS=6
trap 'rm -rf "$results"' EXIT

run_one() {
	local name
	name=$(basename "$1" .txt)
	if [ "$1" = "$name" ]; then
		GTEST_SHARD_INDEX=$1 "$build/unit_tests" --gtest_brief=1 >"$results/$name.unit" 2>&1 || cat "$results/$name.unit"
	elif timeout 900 "$build/kelvarin" --pictures "pictures/$name" --journey "$1" >"$results/$name.log" 2>&1; then
		touch "$results/$name.passed"
	else
		touch "$results/$name.failed"
		tail -n 40 "$results/$name.log"
	fi
}
export -f run_one

# The longest journeys begin first, so that none is left alone at the end.
journeys=$(find tests/journeys -name '*.txt' -printf '%s %p\n' | sort -rn | cut -d' ' -f2-)
printf '%s\n' $(seq 0 $((GTEST_TOTAL_SHARDS - 1))) $journeys | xargs -P "$(nproc)" -I{} bash -c 'run_one {}'

# A process that died tells no count of its failures: that is one.
sum() { sed -nE "$1" "$results"/*.unit | awk '{ all += $1 } END { print all + 0 }'; }
unit_passed=$(sum 's/^\[  PASSED  \] ([0-9]*) tests?\.$/\1/p')
unit_failed=$(sum 's/^ *([0-9]*) FAILED TESTS?$/\1/p')
died=$(grep -L '^\[  PASSED  \]' "$results"/*.unit | wc -l)
journeys_passed=$(find "$results" -name '*.passed' | wc -l)
journeys_failed=$(find "$results" -name '*.failed' | wc -l)
passed=$((unit_passed + journeys_passed))
failed=$((unit_failed + died + journeys_failed))
echo "Unit tests: $unit_passed passed. Journeys: $journeys_passed passed."
echo "$passed passed, $failed failed"
[ $failed = 0 ] && [ $passed -gt 0 ]
